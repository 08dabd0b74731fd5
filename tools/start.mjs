import { installPackages } from './install.mjs'

installPackages()

const { createServer } = await import('vite')
const server = await createServer({ server: { host: process.env.HOST, port: Number(process.env.PORT ?? 5173) } })
await server.listen()

const { openShop } = await server.ssrLoadModule('/simulator/backend/shop.ts')
const { TRIGGERS } = await server.ssrLoadModule('/simulator/backend/taxDevice/triggers.ts')
console.log(`
  The app on a simulated phone:  ${server.resolvedUrls.local[0]}

  Accounts to sign in with:
${openShop()
  .accounts.map(({ phone, password, about }) => `    ${phone}  ${password.padEnd(8)}  ${about}`)
  .join('\n')}

  Goods names that make an invoice go wrong (13800000029 has them, any other merchant can add them):
${Object.values(TRIGGERS)
  .map(({ name, about }) => `    ${name}  ${about}`)
  .join('\n')}

  Ctrl+C ends it.
`)
