const SECRET =
  /((?:session_?id|token|password|pwd|security_?code|verify_?code)\w*\\*["']?\s*[:=]\s*)(?:"(?:[^"\\]|\\.)*"|\\+"[^"]*"|[^\s,;&"'{}[\]]+)/gi;

/** Log lines leave the device, also as traces of a crash report. */
export function maskSecrets(text: string) {
  return text.replace(SECRET, '$1***');
}
