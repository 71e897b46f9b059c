import type { slices } from "#app/reducers/index.ts";

/** The page's whole state: one record per slice. */
export type State = { [Key in keyof typeof slices]: ReturnType<(typeof slices)[Key]> };
