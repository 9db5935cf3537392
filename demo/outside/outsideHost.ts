/** The other platforms' address: this server under its other name, so that the browser sees another origin. */
export const outsideHost = (origin: string) => `${origin.replace('localhost', '127.0.0.1')}/outside`
