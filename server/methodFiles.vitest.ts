interface ViteMeta {
  glob(patterns: string[], options: { eager: true }): Record<string, unknown>;
}

/** The same for tests, whose runner loads only files that it finds itself. */
export const methodFiles = (import.meta as unknown as ViteMeta).glob(
  ['./*/methods/*.ts', '!./*/methods/*.test.ts'],
  { eager: true },
);
