import type { Domain } from '../kit'
import { accounts } from './accounts'
import { agents } from './agents'
import { config } from './config'
import { members } from './members'
import { goods } from './goods'
import { merchants } from './merchants'
import { mod } from './mod'

/** In the order in which they are seeded: a later domain may build on the records of an earlier one. */
export const domains: Domain[] = [accounts, config, mod, agents, members, merchants, goods]
