type GuideStep = 'hold' | 'wait' | 'done';

const SIDE = 320;
const COLUMNS = 4;

const DURATIONS: Record<GuideStep, number[]> = {
  hold: [600, 150, 150, 150, 150, 150, 150, 400, 500, 1500, 500],
  wait: [150, 150, 150, 150, 150, 400, 600, 250, 250, 250, 250, 250, 250, 250, 250, 250],
  done: [400, 400, 500, 800, 1800],
};

const steps: GuideStep[] = ['hold', 'wait', 'done'];

/** How a printer opens its own network, in pictures that lie row by row on one sheet. */
export const printerHotspotGuideSprite = {
  version: 2,
  kind: 'sprite',
  frameWidth: SIDE,
  frameHeight: SIDE,
  sheetWidth: 1280,
  sheetHeight: 2560,
  durationMs: 12300,
  loop: true,
  steps,
  frames: steps
    .flatMap((step) => DURATIONS[step].map((durationMs) => ({ step, durationMs })))
    .map((frame, place) => ({
      ...frame,
      x: SIDE * (place % COLUMNS),
      y: SIDE * Math.floor(place / COLUMNS),
    })),
};
