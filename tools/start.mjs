import { installPackages } from './install.mjs'

installPackages()

const { createServer } = await import('vite')
const server = await createServer({ server: { host: process.env.HOST, port: Number(process.env.PORT ?? 5173) } })
await server.listen()

const { openShop } = await server.ssrLoadModule('/simulator/backend/shop.ts')
console.log(`
  The app on a simulated phone:  ${server.resolvedUrls.local[0]}

  Accounts to sign in with:
${openShop()
  .accounts.map(({ phone, password, about }) => `    ${phone}  ${password.padEnd(8)}  ${about}`)
  .join('\n')}

  Ctrl+C ends it.
`)
