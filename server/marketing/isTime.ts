/** Whether a form names a moment, as "2026-05-01 09:30:00". */
export const isTime = (text: unknown): text is string =>
  /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(String(text)) && !Number.isNaN(Date.parse(String(text)));
