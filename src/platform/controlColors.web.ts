/** The browser's own scroll bars and choosers follow the application's theme, not the system's. */
export function setControlColors(isDark: boolean) {
  if (typeof document !== 'undefined') {
    document.documentElement.style.colorScheme = isDark ? 'dark' : 'light';
  }
}
