const ADDRESS_BYTES = 6;

/** Printers and scan guns end what they say of their maker, given as Base64, with their address. */
export function addressIn(manufacturerData?: string | null) {
  const bytes = Array.from(atob(manufacturerData ?? ''), (byte) =>
    byte.charCodeAt(0).toString(16).padStart(2, '0'),
  );
  if (bytes.length > ADDRESS_BYTES) return bytes.slice(-ADDRESS_BYTES).join(':');
}
