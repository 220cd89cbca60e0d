/** A value as it came from a server or from storage, where its reader knows what it is. */
// biome-ignore lint/suspicious/noExplicitAny: the one place that lets such values in
export type Json = any;
