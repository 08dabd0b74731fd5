/*
 * Installs missing packages, serves the app through Vite and prints its address with the first
 * four simulated accounts to sign in with.
 */
import { installPackages } from './install.mjs'

installPackages()

/**
 * Imported only now: a static import would be resolved before `installPackages` had run, and fail
 * in a fresh clone.
 */
const { createServer } = await import('vite')
const server = await createServer({ server: { host: process.env.HOST, port: Number(process.env.PORT ?? 5173) } })
await server.listen()

const { openShop } = await server.ssrLoadModule('/simulator/backend/shop.ts')
const firstAccounts = openShop().accounts.slice(0, 4)
console.log(`
  The app on a simulated phone:  ${server.resolvedUrls.local[0]}

  Sign in under 我的 → 点击登录:
${firstAccounts.map(({ phone, password, about }) => `    ${phone}  ${password}  ${about}`).join('\n')}

  The first steps stand beside the phone, the other accounts in docs/accounts.md. Ctrl+C ends it.
`)
