import { PeripheralsError } from './PeripheralsError';

/** The phone or its user stood in the way, which can be changed. */
export const lacksSomething = (error: Error) =>
  error instanceof PeripheralsError &&
  !(
    error.bleEnable &&
    error.locationServiceEnable &&
    error.permissionEnable &&
    error.locationPermissionEnable
  );
