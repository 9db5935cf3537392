import { startDemo } from './server'

const port = Number(process.env.PORT) || 9000
await startDemo({ port, log: console.log })
console.log(`http://localhost:${port}`)
