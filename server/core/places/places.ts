import { rows } from '../records/db';

/** Shops whose name or address holds the text, in the form in which a map service suggests places. */
export function suggestPlaces(text: string) {
  const found = rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'shop' AND flag = 1
     AND (instr(lower(json_extract(data, '$.detailAddr')), ?1)
       OR instr(lower(json_extract(data, '$.name')), ?1))`,
    text.toLowerCase(),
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
