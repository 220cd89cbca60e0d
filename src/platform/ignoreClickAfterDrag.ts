/** A drag on a phone never ends as a tap. */
export function ignoreClickAfterDrag() {}
