import { makeAutoObservable, observableRef } from 'mobx';
import { captureSession } from '../core/loading/captureSession';
import { NewestRequest } from '../core/loading/NewestRequest';
import { t } from '../core/texts/i18n';
import { cancelled } from '../net/cancelled';
import type { KZError } from '../net/KZError';
import type { Params } from '../net/NetClient';
import { NetClient } from '../net/NetClient';
import { speaksOfSession } from '../net/sessionEnded';
import { type PlatformSession, PlatformSvc } from './PlatformSvc';
import type { PictureDownload } from './pictures/PictureDownload';

declare module '../core/stores' {
  interface Stores {
    supplierPlatform: SupplierPlatformStore;
  }
}

/** The way to the suppliers' platform, which has an address and sessions of its own. */
export class SupplierPlatformStore {
  slbUse?: PlatformSession = undefined;
  /** Pictures on their way into the album: they go on when their page closes. */
  pictures?: PictureDownload = undefined;
  private readonly logins = new NewestRequest();
  private opening?: Promise<void> = undefined;

  constructor() {
    makeAutoObservable<SupplierPlatformStore, 'logins' | 'opening'>(this, {
      slbUse: observableRef,
      pictures: false,
      logins: false,
      opening: false,
    });
  }

  get isReady() {
    return Boolean(this.slbUse?.sessionId);
  }

  login(): Promise<void> {
    return this.logins.apply(PlatformSvc.logIn(), ({ data }) => {
      this.slbUse = data ?? undefined;
    });
  }

  /** Logs in unless somebody has; all who need the session meanwhile wait for the same answer. */
  open(): Promise<void> {
    return this.isReady ? Promise.resolve() : this.renew();
  }

  /** For a page that was opened with a session, where there is no other. */
  adopt(session: PlatformSession) {
    if (!this.isReady && session.slbUrl && session.sessionId) this.slbUse = session;
  }

  private renew() {
    if (!this.opening) {
      const opening = this.logInAnew().finally(() => {
        if (this.opening === opening) this.opening = undefined;
      });
      this.opening = opening;
    }
    return this.opening;
  }

  /** An answer that brings no session is a failure to whoever waits for one. */
  private async logInAnew() {
    const isSameSession = captureSession();
    await this.login();
    // Who has left meanwhile waits for nothing, and is told nothing.
    if (!isSameSession()) throw cancelled();
    if (!this.isReady) throw new Error(t('platformNotReady'));
  }

  /** Asks the platform. If the session has ended there, it goes on with a new one, and nobody notices. */
  async ask<Reply = unknown>(apiKey: string, fields: Params = {}): Promise<{ data: Reply }> {
    const isSameSession = captureSession();
    await this.open();
    const used = this.slbUse;
    try {
      return await this.post<Reply>(apiKey, fields);
    } catch (error) {
      if (!speaksOfSession(error as KZError) || !isSameSession()) throw error;
      if (this.slbUse === used) await this.renew();
      return this.post<Reply>(apiKey, fields);
    }
  }

  private post<Reply>(apiKey: string, fields: Params) {
    const { slbUrl, sessionId } = this.slbUse ?? {};
    if (!slbUrl || !sessionId) throw new Error(t('platformNotReady'));
    return NetClient.postFullUrl<Reply>(`${slbUrl}/api.do`, {
      apiKey,
      sessionId,
      ...fields,
    });
  }

  endSession() {
    this.logins.drop();
    this.opening = undefined;
    this.slbUse = undefined;
    this.pictures = undefined;
  }
}
