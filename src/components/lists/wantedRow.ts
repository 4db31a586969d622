import type { InjectionKey, Ref } from 'vue'

/** A row of the growing list below that a letter leads to, whether it has been scrolled to or not. */
export const wantedRow: InjectionKey<Readonly<Ref<unknown>>> = Symbol('wanted row')
