const MOST_LEVELS = 50;
const MOST_PARTS = 500_000;

/** Whether a form holds so many lists and records, or such deep ones, that no screen has sent it. */
export function isOverloaded(text: string) {
  let level = 0;
  let parts = 0;
  let isInText = false;
  for (let place = 0; place < text.length; place += 1) {
    const sign = text[place];
    if (sign === '\\') place += 1;
    else if (sign === '"') isInText = !isInText;
    else if (isInText) continue;
    else if (sign === '[' || sign === '{') {
      level += 1;
      parts += 1;
      if (level > MOST_LEVELS || parts > MOST_PARTS) return true;
    } else if (sign === ']' || sign === '}') level -= 1;
  }
  return false;
}
