import { display } from '../platform/display';

const MIN_WIDTH = 600;
const MIN_HEIGHT = 480;

const { width, height } = display.launchSize;
const isLarge = width >= MIN_WIDTH && height >= MIN_HEIGHT;

/**
 * Whether this run shows several panes: settled before any screen or store loads, and never changed.
 * A foldable that is started folded is a phone until its next start.
 */
export const isDuoNavigatorCapableAtLaunch: boolean = display.wantsPanes ?? isLarge;
