const MOST_KG = 1000;

/** A parcel weighs something, at most a ton, and nobody weighs finer than 10 grams. */
export function isValidLogisWeight(weight: unknown) {
  const text = String(weight ?? '').trim();
  return /^\d+(\.\d{1,2})?$/.test(text) && Number(text) > 0 && Number(text) <= MOST_KG;
}

export const parseLogisWeight = (weight: unknown) => Number(String(weight ?? '').trim());
