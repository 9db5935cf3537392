/** What opens a cash box, whichever way it is connected: always all of these, in this order. */
export const cashBoxCommands = [
  { name: 'ESC p 0 25 255', bytes: [0x1b, 0x70, 0x00, 0x19, 0xff] },
  { name: 'ESC p 0 50 50', bytes: [0x1b, 0x70, 0x00, 0x32, 0x32] },
  { name: '0x55 burst', bytes: [0x55, 0x55, 0x55, 0x55, 0x55, 0x55, 0x55, 0x55] },
  { name: 'Ctrl+G', bytes: [0x07] },
  { name: 'ESC Ctrl+G', bytes: [0x1b, 0x07] },
] as const
