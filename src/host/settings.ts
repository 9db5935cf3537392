import { join } from 'node:path'

// scripts/application.mjs writes these two values into the program: an installed application takes no orders from its environment.
export const applicationName = process.env.CONSOLE_TITLE || 'Lumaro外卖'
export const development = process.env.CONSOLE_MODE === 'development'

/** The console's build, beside the host's own folder. */
export const screensFolder = join(__dirname, '../dist')
