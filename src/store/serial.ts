/** Scale, customer display and cash box, over any transport. The serial plugin sets `store.$serial`. */
export interface SerialDevices {
  /** Opens the saved port again, or asks for one. Ends only when the scale is no longer read. */
  initScale(): Promise<void>
  initDisplay(): Promise<void>
  initCashBox(): Promise<void>
  /** Opens the bound devices that no other window uses. */
  reopenAll(): Promise<void>
  /** Forgets the saved port and asks for another. */
  reSelectScale(): Promise<void>
  reSelectDisplay(): Promise<void>
  reSelectCashBox(): Promise<void>
  /** Shows an amount; without a display nothing happens. */
  sendToDisplay(amount?: number | string): Promise<void>
  /** Opens the cash box on its own port, and returns whether the command was sent. */
  triggerCashBox(): Promise<boolean>
  /** Opens the cash box that is wired to the customer display. */
  triggerCashBoxByDisplay(): Promise<boolean>
  closeScale(): Promise<void>
  closeDisplay(): Promise<void>
  closeCashBox(): Promise<void>
  closeAll(): Promise<void>
  /** Stops listening for ports being plugged in or out. */
  removeScaleListeners(): void
  removeDisplayListeners(): void
  removeCashBoxListeners(): void
}
