/** As long as six Chinese letters; others take half their room. */
const NAME_WIDTH = 12;

/** What a chart has room for. */
export function shortName(label: string) {
  let width = 0;
  const end = [...label].findIndex((letter) => {
    width += letter > '\u2e80' ? 2 : 1;
    return width > NAME_WIDTH;
  });
  return end < 0 ? label : `${label.slice(0, end)}...`;
}
