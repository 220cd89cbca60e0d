interface Code {
  /** Whether the server has told the present one. */
  loaded: boolean;
  original: string;
  value?: string;
}

/** A supplier's code goes with the form only if it is known and differs. */
export function codeSubmission({ loaded, original, value = '' }: Code) {
  const trimmed = value.trim();
  const changed = loaded && trimmed !== original.trim();
  return { included: changed, changed, value: trimmed };
}
