import type { launchWithCamera } from './film';

// As tall as the screen of a phone: what lies in the middle of the film lies in the frame.
const [WIDTH, HEIGHT] = [480, 1040];
const BAR = 3;
const LABEL_HEIGHT = 120;

const LEFT = '0001101 0011001 0010011 0111101 0100011 0110001 0101111 0111011 0110111 0001011';
const left = LEFT.split(' ');
const right = left.map((bars) => bars.replace(/./g, (bar) => (bar === '0' ? '1' : '0')));
const mirrored = right.map((bars) => [...bars].reverse().join(''));

/** The bars of a number that begins with 6, as they are printed on labels. */
function barsOf(code: string) {
  const digits = [...code].map(Number);
  const sides = [left, mirrored, mirrored, mirrored, left, left];
  const first = digits.slice(1, 7).map((digit, place) => sides[place][digit]);
  const last = digits.slice(7).map((digit) => right[digit]);
  return ['101', ...first, '01010', ...last, '101'].join('');
}

/** Labels with numbers that begin with 6, each at its height in the picture. */
export function filmOfLabels(tops: Record<string, number>): Parameters<typeof launchWithCamera>[1] {
  const luma = Buffer.alloc(WIDTH * HEIGHT, 235);
  for (const [code, top] of Object.entries(tops)) {
    for (const [place, bar] of [...barsOf(code)].entries()) {
      if (bar === '0') continue;
      const x = 97 + place * BAR;
      for (let y = top; y < top + LABEL_HEIGHT; y += 1) {
        luma.fill(16, y * WIDTH + x, y * WIDTH + x + BAR);
      }
    }
  }
  return { width: WIDTH, height: HEIGHT, luma };
}
