import { defineAsyncComponent, type Component } from 'vue'

const files = import.meta.glob<{ default: Component }>(['../SendOrder.vue', '../MapDelivery.vue'])
const neighbour = (path: string) => (files[path] ? defineAsyncComponent(files[path]) : undefined)
export const SendOrder = neighbour('../SendOrder.vue')
export const MapDelivery = neighbour('../MapDelivery.vue')
