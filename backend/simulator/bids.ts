/*
 * Splits a spoken line into separate requests, joining clauses that make sense only together.
 * Shorthand is spelled out before the line is cut, then each clause passes through the caller's
 * naming function and is either merged into what came before or added as a new request. The
 * branches are tried in order and the first that fits wins, so moving one changes how lines are
 * grouped.
 */
import { clausesOf } from './orders'
import { gives, thingIn } from './reports'
import { asks } from './scripts/meaning'
import { spelledOut } from './shorthand'

/** "血压还上不来的话，去甲泵上" is one order, for later. */
const CONDITION =
  /^.{0,8}(如果|要是|万一)|^(一旦|等)|(上不来|起不来|没(有)?(起来|缓解|好转|缓过来)|不(行|见好|缓解)|再(掉|往下|低))(的话)?$|(没到|不到|没过|不足|低于)\d+$|的话$/
/** Only says how: "从0.1微克开始，平均压维持65以上". */
const HOW =
  /^((全|放|敞)开(滴|输)?|(快速|缓慢|慢慢)(滴入|滴注|静滴|推注?)|(只|还是)(肌注|静推|打(大腿|肌肉)).*|[\d一二两半十]+个?(小时|分钟)(之?内|里)(?!.{0,6}(查|测|量|叫|报)).*|开到?最大|全速|先?(滴|输|进|走|给|推|用)(一半|半[瓶袋]|这?\d+|[一两三五]百|一千)|(?=.*\d ?(升|L)).{0,8}每分钟?|\d{3,4}$|从|平均压?|维持|剂量|目标|按(?!压|住|着|他)|每(公斤|分钟|小时)(?!.{0,4}(测|量|查|记|报|看|一次))|速度|起始|初始|(慢慢?|快)(一?点|些)?[滴推打来]?$|连(查|测|量)|(?=.*(分钟|小时)).{0,8}(滴|推|输|打)完|(准备|弄)(完|好)了?(告诉|报|叫|说)(?!.*时间)|先?泵 ?[\d.]|比如|例如|充好?电$|(报|念|告诉|说)给?我(一声|一下|听)?$|打?大腿|肌注|(马上|立刻|现在)?静脉(推注|注射|滴注)|静推|静滴|口服|皮下|防止|以防|(现在|马上|立刻)?就?(打|推|用|做|泵|挂)上?$|(然后|接着|[是先再抽取])?([\d.]+([到至-][\d.]+)?|半|[一两]) ?(mg|ml|g|毫克|毫升|支|升|L|单位|焦|J|%的?).{0,8}$)/i
/** Asks whether or when something was done. */
export const DID =
  /(了|过|好|完|着)(没有?|吗|没|不)?[?？]?$|几点|什么时候|多久|几分钟|几次|几针|(打|推|用|给)了多少/
/**
 * Cuts the asking part off a question: "氧给了没有" leaves "氧给", "肾上腺素几点打的" leaves "肾上腺素". The second
 * alternative can match nothing at the end, so text without such a tail stays whole.
 */
export const WHETHER =
  /(是|在)?(几点|什么时候|多久|几分钟|几次|几针|几支|多少).*|(了|过|好|完|的)*(没有?|吗|没|不|呢)?[?？]?$/
/** "氧给了没有？没给赶紧给上" */
const LACKS = /^(没有?|还没)(打|推|上|给|用|做|叫|通知)?.{0,3}(就|赶紧|马上|快|立刻)/
/**
 * An order that ends right after its verb, like "马上给上", and so names no drug; what it is about has
 * to come from the question before it.
 */
const LACKING = new RegExp(`(${LACKS.source}|^(那就|就|马上)?)(打|推|泵|挂|给|用|做|叫|通知)(上|吧)*$`)
/**
 * A condition with one of these already says what to do, or was joined before, so it takes no
 * further clause.
 */
const WHOLE = /，|就|叫|喊|告诉|给/
/** What is asked and ordered in a line, each with what goes with it. */
export function bidsIn(line: string, named: (clause: string) => string) {
  return clausesOf(spelledOut(line))
    .map(named)
    .reduce<string[]>((all, clause) => {
      // Undefined for the first clause, which therefore falls through to the plain push.
      const last = all.at(-1)
      // "肾上腺素……甲亢能打吗"
      if (last && last === thingIn(last) && asks(clause)) all[all.length - 1] = last + clause
      // "引出来多少，什么颜色"
      else if (
        last &&
        ((HOW.test(clause) && !gives(clause)) ||
          (/^(都|分别)?(是)?(什么|多少|几|哪|[他她]?怎么说|(打|推|用|给)了(多少|几))/.test(clause) &&
            asks(last)))
      )
        all[all.length - 1] = `${last}，${clause}`
      else if (last && LACKING.test(clause) && asks(last))
        all[all.length - 1] = last.replace(WHETHER, '') + clause.replace(LACKS, '')
      // "要是他还低，心率也快，就推一支"
      else if (last && /^就(?!是|说)/.test(clause) && all.some((one) => /^(如果|要是|万一)/.test(one)))
        all.push(all.splice(all.findIndex((one) => /^(如果|要是|万一)/.test(one))).join('，') + `，${clause}`)
      else if (last && CONDITION.test(last) && !WHOLE.test(last))
        all[all.length - 1] = `${/^(如果|要是)/.test(last) ? '' : '如果'}${last}，${clause}`
      else all.push(clause)
      return all
    }, [])
}
