import * as Location from 'expo-location';

export interface Position {
  longitude?: number;
  latitude?: number;
}

const LIMIT_MS = 2000;
const MAX_AGE_MS = 10 * 60 * 1000;

const EXACT_LIMIT_MS = 20_000;
const EXACT_MAX_AGE_MS = 1000;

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

async function readExactly(): Promise<Location.LocationObject> {
  const known = await Location.getLastKnownPositionAsync({ maxAge: EXACT_MAX_AGE_MS });
  return known ?? Location.getCurrentPositionAsync({ accuracy: Location.Accuracy.High });
}

/** Where the device is, as far as it is known and the user lets it be told. */
export const LocationReader = {
  getLocation: () => inTime(read()),

  async requestPermission(): Promise<boolean> {
    return (await Location.requestForegroundPermissionsAsync()).granted;
  },

  /** The position as the device reports it now. Rejects with the reason when it can't be found. */
  async getExactLocation(): Promise<Location.LocationObject> {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise<never>((_resolve, reject) => {
      timer = setTimeout(() => reject(new Error('The position can’t be found')), EXACT_LIMIT_MS);
    });
    return Promise.race([readExactly(), timeout]).finally(() => clearTimeout(timer));
  },

  /** Asks for the permission and wakes the receiver before anybody waits for them. */
  prefetch() {
    read().catch(nowhere);
  },
};
