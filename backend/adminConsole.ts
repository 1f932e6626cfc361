/** Stands where the administrators' console is served: a web site of its own, which shares only the address. */
export const ADMIN_CONSOLE = `<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, initial-scale=1" />
  <title>管理后台 - 云岐舟</title>
  <style>
    body { margin: 0; min-height: 100vh; display: grid; place-content: center; gap: 8px; padding: 24px;
      text-align: center; font: 15px/1.6 system-ui, sans-serif; color: #1d2a2b; background: #f6f4ef }
    h1 { margin: 0; font-size: 22px } p { margin: 0; color: #4b5857 }
    a { margin-top: 16px; padding: 10px 20px; border-radius: 22px; background: #126a63; color: #fff; text-decoration: none }
  </style>
  <h1>管理后台</h1>
  <p>机构管理员在这里管理人员、考核与通知。</p>
  <p>本机服务不含管理后台。</p>
  <a href="/home">返回云岐舟</a>
</html>`
