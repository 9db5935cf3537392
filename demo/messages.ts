import type { Socket } from 'socket.io'
import type { Platform } from './platform'

/** What the back end does with a typed message of a screen; a domain adds its own. */
export const messageHandlers: Record<string, (platform: Platform, data: unknown, socket: Socket) => unknown> = {}
/** Plain questions on the socket, such as the server's load. */
export const eventHandlers: Record<string, (platform: Platform) => unknown> = {}
