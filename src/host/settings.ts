import { join } from 'node:path'

// scripts/application.mjs writes these values into the program: an installed application takes no orders from its environment.
export const applicationName = process.env.CONSOLE_TITLE || 'Lumaro外卖'
export const development = process.env.CONSOLE_MODE === 'development'
/** Where the console signs in, such as "https://api.example.com". */
export const apiOrigin = process.env.CONSOLE_API_ORIGIN
/** The hosts that the console loads scripts from, besides its own files. */
export const scriptOrigins = process.env.CONSOLE_SCRIPT_ORIGINS

/** The console's build, beside the host's own folder. */
export const screensFolder = join(__dirname, '../dist')
