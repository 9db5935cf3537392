/*
 * Offers MapDelivery.vue as a component loaded on demand, or undefined where the glob matches
 * nothing.
 */
import { defineAsyncComponent, type Component } from 'vue'

const files = import.meta.glob<{ default: Component }>('../MapDelivery.vue')
const neighbour = (path: string) => (files[path] ? defineAsyncComponent(files[path]) : undefined)
export const MapDelivery = neighbour('../MapDelivery.vue')
