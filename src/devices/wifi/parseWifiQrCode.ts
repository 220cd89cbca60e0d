export interface WifiCredentials {
  ssid: string;
  password: string;
}

const START = 'WIFI:';
const ESCAPED = '\\;:,"';

/** The fields of the text, each with the place of its colon; nothing where it breaks the format. */
function fieldsOf(text: string) {
  const fields = [{ text: '', colon: -1 }];
  for (let at = 0; at < text.length; at += 1) {
    const field = fields[fields.length - 1];
    const character = text[at];
    if (character === '\\') {
      at += 1;
      if (at === text.length || !ESCAPED.includes(text[at])) return undefined;
      field.text += text[at];
    } else if (character === ';') fields.push({ text: '', colon: -1 });
    else {
      if (character === ':' && field.colon < 0) field.colon = field.text.length;
      field.text += character;
    }
  }
  return fields.filter((field) => field.text.trim());
}

/** The name and the password of a network, as routers and phones print them into a QR code. */
export function parseWifiQrCode(text: unknown): WifiCredentials | undefined {
  const given = typeof text === 'string' ? text.trimStart() : '';
  const fields = given.startsWith(START) ? fieldsOf(given.slice(START.length)) : undefined;
  if (!fields || fields.some(({ colon }) => colon < 1)) return undefined;
  const valuesOf = (key: string) =>
    fields
      .filter((field) => field.text.slice(0, field.colon) === key)
      .map((field) => field.text.slice(field.colon + 1));
  const [names, passwords] = [valuesOf('S'), valuesOf('P')];
  if (names.length !== 1 || passwords.length !== 1) return undefined;
  const [ssid] = names;
  const [password] = passwords;
  return ssid.trim() && password ? { ssid, password } : undefined;
}
