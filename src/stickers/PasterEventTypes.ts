declare module '../core/events/EventBus' {
  interface EventNews {
    PASTER_REFRESH: { code?: string };
  }
}

export const PasterEventTypes = {
  /** A sticker has changed: `{ code }` says which. */
  PASTER_REFRESH: 'PASTER_REFRESH',
} as const;
