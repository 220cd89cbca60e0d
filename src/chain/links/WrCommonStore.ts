import { makeAutoObservable, runInAction } from 'mobx';
import { captureSession } from '../../core/loading/captureSession';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { stores } from '../../core/stores';
import { operation } from '../../net/operation';
import type { ConnectionType } from './InviteConnectStore';

declare module '../../core/stores' {
  interface Stores {
    /** The shop's link to a wholesaler. */
    wrCommonStore?: WrCommonStore;
  }
}

interface Invitation {
  id?: number;
  name?: string;
  chainUniCode?: string;
  type?: ConnectionType;
}

const isConnected = operation<{ val?: boolean }>('vx-rofa-chain-link-isConnected');
const invitation = operation<Invitation | undefined>('vx-rofa-chain-invite-get');

/** Whether the shop is linked to a wholesaler, and who would like to supply it. */
export class WrCommonStore {
  isWrConnected = false;
  /** Who invites the shop; nobody while it is empty. */
  wrName = '';
  wrUniCode = '';
  wrTodoId = 0;
  wrType?: ConnectionType = undefined;
  /** Invitations that the owner has closed: they come back with the next start, not with the next shop. */
  private readonly putOff = new Set<number>();
  private readonly reads = new NewestRequest();

  constructor() {
    makeAutoObservable<WrCommonStore, 'putOff' | 'reads'>(this, { putOff: false, reads: false });
  }

  fetchIsWrConnected(isCurrent = () => true) {
    return loadInBackground(() => {
      const request = isConnected({ jsonParam: { shopId: stores.commonStore.shopId } });
      return this.reads.apply(request, ({ data }) => {
        if (isCurrent()) this.isWrConnected = Boolean(data?.val);
      });
    });
  }

  /** Tells whether somebody waits for an answer. */
  async fetchInvitation() {
    const isSameSession = captureSession();
    const { data } = await invitation({ jsonParam: { exceptIds: [...this.putOff] } });
    if (!isSameSession()) return false;
    const { id = 0, name = '', chainUniCode = '', type } = data ?? {};
    this.reset();
    if (!id || this.putOff.has(id)) return false;
    runInAction(() => {
      this.wrTodoId = id;
      this.wrName = name;
      this.wrUniCode = chainUniCode;
      this.wrType = type;
    });
    return true;
  }

  putOffInvitation(id: number) {
    this.putOff.add(id);
    this.reset();
  }

  /** Forgets the invitation: whether the shop is linked is another question. */
  reset() {
    this.wrName = '';
    this.wrUniCode = '';
    this.wrTodoId = 0;
    this.wrType = undefined;
  }

  endSession() {
    this.reset();
    this.isWrConnected = false;
  }
}
