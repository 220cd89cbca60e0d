import { LANGUAGES, spokenNow } from '../texts/say';

const known = new Map<string, string>();

function partOf(timeZone: string, timeZoneName: 'longGeneric' | 'shortOffset') {
  const language = LANGUAGES.find((own) => spokenNow().startsWith(own)) ?? 'en';
  const parts = Intl.DateTimeFormat(language, { timeZone, timeZoneName }).formatToParts();
  return parts.find(({ type }) => type === 'timeZoneName')?.value ?? timeZone;
}

/** All of them together take a fifth of a second. */
function nameOf(timeZone: string) {
  const key = `${spokenNow()} ${timeZone}`;
  const name = known.get(key) ?? partOf(timeZone, 'longGeneric');
  known.set(key, name);
  return name;
}

/** Such as "GMT+8 中国时间". */
export const zoneTitle = (timeZone: string) =>
  `${partOf(timeZone, 'shortOffset')} ${nameOf(timeZone)}`;

/** One zone for each time that has a name, from west to east; of those with the same name, the shop's own. */
export function timeZones(own: string) {
  const zones = [own, ...Intl.supportedValuesOf('timeZone')];
  const byName = new Map(zones.toReversed().map((zone) => [nameOf(zone), zone]));
  const now = new Date();
  return [...byName.values()]
    .map((id) => ({
      id,
      name: zoneTitle(id),
      time: now.toLocaleString('sv', { timeZone: id }),
    }))
    .sort((a, b) => a.time.localeCompare(b.time));
}
