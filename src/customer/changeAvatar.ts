import { DeviceEventEmitter } from 'react-native';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { captureSession } from '../core/loading/captureSession';
import { UploadSvc } from '../net/UploadSvc';
import { CustomerApiSvc } from './CustomerApiSvc';
import { PartyChangeEvents } from './PartyChangeEvents';

/** Gives a customer another picture. What comes after the user or the shop has changed is dropped. */
export async function changeAvatar(id: number, photo: string) {
  const isSameSession = captureSession();
  try {
    const avatar = await UploadSvc.uploadPicture(photo);
    if (!isSameSession()) return;
    await CustomerApiSvc.updateCustomerAvatar({ jsonParam: { id, avatar } });
    if (!isSameSession()) return;
    EventBus.emit(EventTypes.CUSTOMER_AVATAR_CHANGED);
    DeviceEventEmitter.emit(PartyChangeEvents.customerDidChanged);
  } catch (error) {
    if (isSameSession()) throw error;
  }
}
