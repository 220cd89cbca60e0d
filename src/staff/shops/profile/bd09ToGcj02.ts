const X_PI = (Math.PI * 3000) / 180;

/** A point of the map service that suggests addresses, as the other maps count. */
export function bd09ToGcj02(lng: number, lat: number) {
  const x = lng - 0.0065;
  const y = lat - 0.006;
  const z = Math.hypot(x, y) - 0.00002 * Math.sin(y * X_PI);
  const theta = Math.atan2(y, x) - 0.000003 * Math.cos(x * X_PI);
  return { lng: z * Math.cos(theta), lat: z * Math.sin(theta) };
}
