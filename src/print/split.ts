const STANDARD_BYTES = 120;

/** Cuts Base64 data into pieces of so many bytes, each Base64 again. */
export function split(data: string, size = STANDARD_BYTES): string[] {
  const bytes = atob(data);
  const count = Math.ceil(bytes.length / size);
  return Array.from({ length: count }, (_, place) =>
    btoa(bytes.slice(place * size, (place + 1) * size)),
  );
}
