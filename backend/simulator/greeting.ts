const SURNAME =
  /我(?:是|姓|叫)(?:.{0,10}的)?([赵钱孙李周吴郑王冯陈褚卫蒋沈韩杨朱秦许何吕张孔曹严华金魏陶姜谢邹苏潘葛范彭鲁韦马方任袁柳唐薛雷贺倪汤罗郝安常于傅康伍余顾孟黄萧尹姚汪毛戴宋庞熊纪舒董梁杜阮蓝季贾江童郭梅林钟徐邱骆高夏蔡田胡凌霍万卢莫房丁邓洪包左石崔龚程邢裴陆翁段侯宁白叶温庄晏柴瞿阎龙史黎向廖耿欧曾关游])/

/** Nobody says hello twice: whoever goes straight on to the complaint only uses the doctor's name. */
export function greeting(line: string, arrives: string, { goesOn = false, first = false }) {
  const surname = SURNAME.exec(line)?.[1]
  const greeted = /好/.test(arrives)
  if (!surname) return first && !(goesOn && greeted) ? '您好。' : ''
  if (goesOn) return `${surname}大夫，`
  return greeted ? `嗯，${surname}大夫。` : `${surname}大夫，您好。`
}
