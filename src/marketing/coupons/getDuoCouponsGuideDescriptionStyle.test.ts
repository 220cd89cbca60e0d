import { expect, test } from 'vitest';
import { getDuoCouponsGuideDescriptionStyle } from './getDuoCouponsGuideDescriptionStyle';

const pane = { x: 0, y: 0, width: 1000, height: 800 };
const image = { width: 232, height: 120 };
const row = (x: number, width: number, y = 100) => ({ x, y, width, height: 90 });

test.each([
  ['it points at the middle of the row', row(350, 300), pane, image, 359],
  ['it keeps its distance from the side', row(0, 300), pane, image, 30],
  ['it would point past a narrow row', row(0, 100), pane, image, undefined],
  ['it fits above the end by a hair', row(350, 300, 530), pane, image, 359],
  ['it doesn’t fit below a low row', row(350, 300, 531), pane, image, undefined],
  ['the pane is a point too wide', row(350, 300), { ...pane, width: 1001 }, image, 359],
  ['the pane leaves the window', row(350, 300), { ...pane, width: 1002 }, image, undefined],
  ['the row has no size', row(350, 0), pane, image, undefined],
  ['the row wasn’t measured', row(Number.NaN, 300), pane, image, undefined],
  ['the picture is wider than the pane', row(350, 300), pane, { ...image, width: 1001 }, undefined],
])('%s', (_case, anchor, within, picture, left) => {
  const style = getDuoCouponsGuideDescriptionStyle(anchor, within, picture, pane);
  expect(style?.left).toBe(left);
});
