/** What a phone lacks for Bluetooth. Each flag is true as long as no check said otherwise. */
export class PeripheralsError extends Error {
  /** The adapter is on. */
  bleEnable = true;
  locationServiceEnable = true;
  /** The user lets devices nearby be used, where the system asks for that. */
  permissionEnable = true;
  locationPermissionEnable = true;
}
