const FIRST_SLOW_API = 36;

/** From this version on, Android drops a focus that is given while the screen still moves. */
export const shouldFocusFavorMoneyInputAfterInteractions = (
  os: string,
  version?: string | number,
) => os === 'android' && Number.parseInt(String(version), 10) >= FIRST_SLOW_API;
