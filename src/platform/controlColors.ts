/** Only browsers draw controls of their own, which go by the system's theme. */
export function setControlColors(_isDark: boolean) {}
