import { type Ref, reactive } from 'vue'

/** `reactive` for shared pieces: by Vue's own type their rows would no longer fit the `Row` that a screen names. */
export const unwrapped = <Parts extends object>(parts: Parts) =>
  reactive(parts) as {
    [Name in keyof Parts]: Parts[Name] extends Ref<infer Value> ? Value : Parts[Name]
  }
