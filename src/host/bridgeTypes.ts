/** The shop whose cashier the customer display shows; 0 or none closes it. */
export interface SecondaryScreenReport {
  merchantId?: number
  source?: string
}

/** What the main window's page may ask of the desktop host. Pages without it run in a browser, the app shell or the customer display. */
export interface DesktopBridge {
  /** The folder in which the assistant's tools work without asking. */
  aiWorkspace: string
  updateSecondaryScreen(report: SecondaryScreenReport): void
  runAIClientTool(tool: string, args?: object): Promise<unknown>
}

declare global {
  interface Window {
    electronAPI?: DesktopBridge
  }
}

/** A port as the host's native module lists it; vendor and product are hexadecimal texts, absent for ports that are no USB adapters. */
export interface HostPortInfo {
  path: string
  friendlyName?: string
  manufacturer?: string
  vendorId?: string
  productId?: string
}

export interface SerialLineOptions {
  baudRate?: number
  dataBits?: 5 | 6 | 7 | 8
  stopBits?: 1 | 1.5 | 2
  parity?: 'none' | 'even' | 'odd' | 'mark' | 'space'
}

/** What the page's serial ports use of the host. */
export interface SerialChannels {
  listPorts(): Promise<HostPortInfo[]>
  showPicker(): Promise<HostPortInfo | undefined>
  open(path: string, options: SerialLineOptions): Promise<void>
  write(path: string, bytes: number[]): Promise<void>
  close(path: string): Promise<void>
  listen(path: string, onData: (bytes: number[]) => void, onClose: () => void, onError: (message: string) => void): void
  unlisten(path: string): void
}
