/** Whose turn it is among the tabs of a browser that wait for codes. A device has only one application. */
export const waitAmongTabs = () => ({ isOurs: () => true, end() {} });
