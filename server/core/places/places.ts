import { searchable } from '../../../src/core/texts/searchable';
import { rows } from '../records/db';
import { hasWord } from '../records/hasWord';

/** Shops whose name or address holds the text, in the form in which a map service suggests places. */
export function suggestPlaces(text: string) {
  const found = rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'shop' AND flag = 1
     AND ${hasWord("json_extract(data, '$.detailAddr')", "json_extract(data, '$.name')")}`,
    searchable(text),
  );
  const result = found.map(({ data }) => {
    const { id, name, detailAddr, longitude, latitude } = JSON.parse(data);
    return {
      uid: String(id),
      name,
      address: detailAddr,
      location: { lng: longitude ?? 0, lat: latitude ?? 0 },
    };
  });
  return { status: 0, message: 'ok', result };
}
