/** The shop's scale, customer display and cash box, whatever joins them to this page. The serial plugin puts them on the store. */
export interface SerialDevices {
  /** Opens the saved port again, or asks for one. Ends only when the scale is no longer read. */
  initScale(): Promise<void>
  initDisplay(): Promise<void>
  initCashBox(): Promise<void>
  /** Forgets the saved port and asks for another. */
  reSelectScale(): Promise<void>
  reSelectDisplay(): Promise<void>
  reSelectCashBox(): Promise<void>
  /** Shows an amount; without a display nothing happens. */
  sendToDisplay(amount?: number | string): Promise<void>
  /** Opens the cash box on its own port, and says whether it was told to. */
  triggerCashBox(): Promise<boolean>
  /** Opens the cash box that hangs on the customer display. */
  triggerCashBoxByDisplay(): Promise<boolean>
  closeScale(): Promise<void>
  closeDisplay(): Promise<void>
  closeCashBox(): Promise<void>
  closeAll(): Promise<void>
  /** No longer notices when a port is plugged in or out. */
  removeScaleListeners(): void
  removeDisplayListeners(): void
  removeCashBoxListeners(): void
}
