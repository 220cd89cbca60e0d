import * as Location from 'expo-location';

export interface Position {
  longitude?: number;
  latitude?: number;
}

const LIMIT_MS = 2000;
const MAX_AGE_MS = 10 * 60 * 1000;

const nowhere = (): Position => ({});

/** A pending question to the user, or a device that finds no satellite, holds nobody up. */
const inTime = (position: Promise<Position>) =>
  Promise.race([
    position.catch(nowhere),
    new Promise<Position>((resolve) => setTimeout(() => resolve({}), LIMIT_MS)),
  ]);

async function read(): Promise<Position> {
  const { granted } = await Location.requestForegroundPermissionsAsync();
  if (!granted) return {};
  const known = await Location.getLastKnownPositionAsync({ maxAge: MAX_AGE_MS });
  const { coords } = known ?? (await Location.getCurrentPositionAsync());
  return { longitude: coords.longitude, latitude: coords.latitude };
}

/** Where the device is, as far as it is known and the user lets it be told. */
export const LocationReader = {
  getLocation: () => inTime(read()),

  /** Asks for the permission and wakes the receiver before anybody waits for them. */
  prefetch() {
    read().catch(nowhere);
  },
};
