/** A value behind what the template puts before it: after a word in letters a colon wants a blank. */
export const prefixed = (prefix = '', value: unknown) =>
  `${prefix}${/[^\u3000-\u9fff]:$/.test(prefix) ? ' ' : ''}${value}`;
