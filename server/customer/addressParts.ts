import { syllables } from '../core/places/pinyin';
import { type Region, regionsIn } from '../core/places/regions';

interface AddressParts {
  province?: string;
  city?: string;
  district?: string;
  detail: string;
}

/** "浙江省" is also written "浙江". */
const shortName = (label: string) => label.replace(/(特别行政区|自治区|省|市|区|县)$/, '');

/** The place that a text begins with, and what stands behind it. */
function takePlace(text: string, code: string) {
  const places = regionsIn(code);
  for (const nameOf of [(label: string) => label, shortName]) {
    const place = places.find(
      ({ label }) => nameOf(label).length > 1 && text.startsWith(nameOf(label)),
    );
    if (place) return { place, rest: text.slice(nameOf(place.label).length) };
  }
}

/** Names that aren't written as they are spoken. */
const ENGLISH_NAMES: Record<string, string> = {
  陕西省: 'Shaanxi',
  内蒙古自治区: 'Inner Mongolia',
  西藏自治区: 'Tibet',
  香港特别行政区: 'Hong Kong',
  澳门特别行政区: 'Macau',
};

function inLatin(label: string) {
  const [first = '', ...others] = syllables(shortName(label)).join('');
  return ENGLISH_NAMES[label] ?? first.toUpperCase() + others.join('');
}

const lettersOf = (name: string) =>
  name
    .replace(/\b(province|city|district|county|china)\b/gi, '')
    .normalize('NFD')
    .toLowerCase()
    .replace(/[^a-z]/g, '');

/** In Latin letters the largest place stands last: "168 Central Street, Shangcheng, Hangzhou, Zhejiang". */
function latinParts(address: string): AddressParts {
  const names = address
    .split(',')
    .map((name) => name.trim())
    .filter(lettersOf);
  const take = (places: Region[]) => {
    const letters = lettersOf(names.at(-1) ?? '');
    const place = places.find(({ label }) => lettersOf(inLatin(label)) === letters);
    return place && { place, name: names.pop() };
  };
  const provinces = regionsIn('');
  const citiesOf = ({ value }: Region) => regionsIn(value);
  const named = take(provinces);
  const cities = named ? citiesOf(named.place) : provinces.flatMap(citiesOf);
  const city =
    take(cities) ?? (cities.length === 1 ? { place: cities[0], name: named?.name } : undefined);
  const district = city && take(regionsIn(city.place.value));
  const around = city && provinces.find((one) => citiesOf(one).includes(city.place));
  return {
    province: named?.name ?? (around && inLatin(around.label)),
    city: city?.name,
    district: district?.name,
    detail: names.join(', '),
  };
}

/** Splits an address as people write it; what isn't named stays unknown. */
export function addressParts(address: string): AddressParts {
  if (!/\p{Script=Han}/u.test(address)) return latinParts(address);
  const text = address.replace(/\s/g, '');
  const province = takePlace(text, '');
  if (!province) return { detail: text };
  // Beijing is a province and its own city.
  const city =
    takePlace(province.rest, province.place.value) ?? onlyCity(province.place.value, province.rest);
  if (!city) return { province: province.place.label, detail: province.rest };
  const district = takePlace(city.rest, city.place.value);
  return {
    province: province.place.label,
    city: city.place.label,
    district: district?.place.label,
    detail: district?.rest ?? city.rest,
  };
}

function onlyCity(province: string, rest: string) {
  const cities = regionsIn(province);
  return cities.length === 1 ? { place: cities[0], rest } : undefined;
}
