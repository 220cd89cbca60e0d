import type { Json } from '../../core/Json';

/** The further settings of a dictionary entry. */
export function propsOf({ props }: { props?: string }): Record<string, Json> {
  try {
    return JSON.parse(props ?? '') ?? {};
  } catch {
    return {};
  }
}
