export const PasterEventTypes = {
  /** A sticker has changed: `{ code }` says which. */
  PASTER_REFRESH: 'PASTER_REFRESH',
} as const;
