const KEYS = ['s', 'm', 'd'];

/** What the QR code on a cloud printer or scanner says; nothing for any other text. */
export function parseCloudDeviceQr(text: string) {
  const start = text.indexOf('?');
  if (start < 0) return undefined;
  const [query] = text.slice(start + 1).split('#');
  const values = new Map<string, string>();
  try {
    for (const part of query.split('&')) {
      const at = part.indexOf('=');
      const key = at < 0 ? '' : decodeURIComponent(part.slice(0, at));
      if (!KEYS.includes(key)) continue;
      if (values.has(key)) return undefined;
      values.set(key, decodeURIComponent(part.slice(at + 1)).trim());
    }
  } catch {
    return undefined;
  }
  const [serialNo, model, deviceId] = KEYS.map((key) => values.get(key));
  return serialNo && model && deviceId ? { serialNo, model, deviceId } : undefined;
}
