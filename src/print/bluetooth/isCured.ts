import { hasAllForBluetooth } from './bluetoothNeeds';
import { lacksSomething } from './lacksSomething';

/** The phone lacked something that the user has set right: he needn't ask again. */
export const isCured = async (error: Error) =>
  lacksSomething(error) && (await hasAllForBluetooth());
