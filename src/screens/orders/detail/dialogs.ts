/*
 * Maps names to the dialogs and the drawer that act on or explain an order, so that a screen can
 * open one by its key without importing it.
 */
import { defineAsyncComponent } from 'vue'

/** Loaded when the first one is opened. */
export const dialogs = {
  CancelDialog: defineAsyncComponent(() => import('./CancelDialog.vue')),
  AfterRefundDialog: defineAsyncComponent(() => import('./AfterRefundDialog.vue')),
  PrintDialog: defineAsyncComponent(() => import('./PrintDialog.vue')),
  TimesDialog: defineAsyncComponent(() => import('./TimesDialog.vue')),
  ReceiverDialog: defineAsyncComponent(() => import('./ReceiverDialog.vue')),
  ReportDialog: defineAsyncComponent(() => import('./ReportDialog.vue')),
  RejectDialog: defineAsyncComponent(() => import('./RejectDialog.vue')),
  DiscountDialog: defineAsyncComponent(() => import('./DiscountDialog.vue')),
  SendDrawer: defineAsyncComponent(() => import('./SendDrawer.vue')),
}
/**
 * Follows the keys above: a new entry widens it by itself, and a mistyped name does not compile.
 */
export type DialogName = keyof typeof dialogs
