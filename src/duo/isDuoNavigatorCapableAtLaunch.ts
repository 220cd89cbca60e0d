/** Whether this run shows several panes: settled before any screen or store loads, and never changed. */
export const isDuoNavigatorCapableAtLaunch: boolean = false;
