/*
 * Starts the development server and prints a link for each account; `vite` is imported dynamically
 * because a static import would run before `installPackages`.
 */
import { installPackages } from './prepare.mjs'

installPackages()
const { createServer } = await import('vite')
const server = await createServer({ server: { host: true } })
await server.listen()
const { accountNames } = await server.ssrLoadModule('/backend/index.ts')
const [address] = server.resolvedUrls.local

console.log(`\nVelmora runs at ${address}\n\nSigned in as`)
for (const name of accountNames) console.log(`  ${name.padEnd(11)} ${address}?as=${name}`)
console.log(`  ${'nobody'.padEnd(11)} ${address}?as=nobody\n`)
