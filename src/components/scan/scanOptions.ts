/** Ending of the setting that lets a scan for one kind of code read the other kind too. */
export const SCAN_ENABLE_BOTH_CODE_SUB_FIX = 'enableBothCode';
/** Reads only codes inside the frame on the screen. */
export const SCAN_INTEREST_RECT_ENABLE = 'interestRectEnable';
export const SCAN_ENGINE_TOOLS = 'scanEngineTools';
