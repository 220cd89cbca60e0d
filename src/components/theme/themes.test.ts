import { expect, test } from 'vitest';
import { darkTheme, lightTheme } from './themes';

/** How bright a colour is to the eye. */
function brightness(color: string) {
  const [red, green, blue] = [1, 3, 5]
    .map((place) => Number.parseInt(color.slice(place, place + 2), 16) / 255)
    .map((part) => (part <= 0.03928 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrast(text: string, ground: string) {
  const [light, dark] = [text, ground].map(brightness).sort((a, b) => b - a);
  return (light + 0.05) / (dark + 0.05);
}

const {
  gradientColor: _gradient,
  chromeColor: _chrome,
  listShadow: _shadow,
  ...names
} = lightTheme.colors;
const namesLike = (pattern: RegExp) => Object.keys(names).filter((name) => pattern.test(name));
const texts = namesLike(/(?<!depthBg)Info|Tag|popBlue|^qk_(primary|red|orange|green|blue1?)Color$/);
// Its white holds only what was drawn for white.
const grounds = namesLike(/(?<!Group)Background|Fill|SheetBottom/);

test.each([
  ['light', lightTheme],
  ['dark', darkTheme],
])('every text can be read on every ground of the %s theme', (_name, { colors }) => {
  const all = colors as unknown as Record<string, string>;
  const pale = texts.flatMap((name) =>
    grounds
      .filter((ground) => contrast(all[name], all[ground]) < 4.5)
      .map((ground) => `${name} on ${ground}`),
  );
  const { qk_primaryButtonColor, gradientColor, chromeColor } = colors;
  const buttons = [qk_primaryButtonColor, ...gradientColor.colors, ...chromeColor.colors].filter(
    (ground) => contrast('#ffffff', ground) < 4.5,
  );
  expect([...pale, ...buttons]).toEqual([]);
});
