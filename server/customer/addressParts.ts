import { regionsIn } from '../core/regions';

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

/** Splits an address as people write it; what isn't named stays unknown. */
export function addressParts(address: string): AddressParts {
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
