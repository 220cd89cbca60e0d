/*
 * Holds what the shop's mall answered to a login as observable state. A first answer opens the
 * mall and fills the fields, a later one only renews the session, and a refusal with one
 * particular code closes it.
 */
import { makeAutoObservable, runInAction } from 'mobx';
import type { KZError } from '../../net/KZError';
import { CommonSvc } from '../CommonSvc';
import { captureSession } from '../loading/captureSession';
import { loadForSession } from '../loading/loadForSession';

const HAS_NONE = -2001;

/** The shop's online mall, as far as this login may enter it. */
export class Mall {
  isOpen = false;
  sessionId = '';
  tenantId = 0;
  clusterCode = '';

  constructor() {
    makeAutoObservable(this);
  }

  async logIn() {
    // Taken before the request, because a rejection skips loadForSession's own check and the catch
    // needs one.
    const isSameSession = captureSession();
    try {
      await loadForSession(CommonSvc.logInToMall(), ({ data }) => {
        if (!data) return;
        this.sessionId = data.sessionId;
        if (this.isOpen) return;
        this.isOpen = true;
        this.tenantId = data.tenantId;
        this.clusterCode = data.clusterCode;
      });
    } catch (error) {
      // After another error the mall stays as it was, and logIn still resolves.
      if ((error as KZError).errorCode !== HAS_NONE || !isSameSession()) return;
      runInAction(() => {
        this.isOpen = false;
      });
    }
  }
}
