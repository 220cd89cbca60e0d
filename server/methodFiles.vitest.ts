declare global {
  interface ImportMeta {
    glob(patterns: string[], options: { eager: true }): Record<string, unknown>;
  }
}

/**
 * The same for tests, whose runner loads only files that it finds itself. By these very words it knows
 * that its cache may not keep the list.
 */
export const methodFiles = import.meta.glob(['./*/methods/*.ts', '!./*/methods/*.test.ts'], {
  eager: true,
});
