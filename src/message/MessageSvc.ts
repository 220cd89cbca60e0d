import { NativeConfigBridge } from '../platform/NativeConfigBridge';

/** The push client. It works for a session: who ends one stops it first. */
export const MessageSvc = {
  start() {
    NativeConfigBridge.startGetui();
  },
  stop() {
    NativeConfigBridge.stopGetui();
  },
};
