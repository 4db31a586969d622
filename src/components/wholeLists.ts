import type { InjectionKey, Ref } from 'vue'

/** Growing lists below draw all of their rows: one further down may be asked for. */
export const wholeLists: InjectionKey<Readonly<Ref<boolean>>> = Symbol('whole lists')
