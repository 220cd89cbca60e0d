import { makeAutoObservable, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { captureSession } from '../../core/loading/captureSession';
import { operation } from '../../net/operation';
import { refreshUpstreams } from '../refreshUpstreams';

export interface ConnectIds {
  chainUniCode?: string;
  chainUnitId?: string;
  chainOrgId?: string;
  upUnitId?: string;
  upUniCode?: string;
}

/** A head office or a wholesaler. Of a head office the owner still says which of his shops join. */
export type ConnectionType = 'chain' | 'link';

export interface Invitation {
  name: string;
  code: string;
  id: number;
  type?: ConnectionType;
}

interface Connection {
  val?: boolean;
  name?: string;
  chainUniCode?: string;
  type?: ConnectionType;
}

const answer = operation<Connection>('vx-rofa-chain-invite-answer');
const connect = operation<Connection>('vx-rofa-chain-invite-connect');

/** An upstream that would like to supply the shop, and what the owner answers. */
export class InviteConnectStore {
  connection: Connection = {};

  constructor(readonly invitation: Invitation = { name: '', code: '', id: 0 }) {
    makeAutoObservable(this, { invitation: false });
  }

  get name() {
    const { name, code } = this.invitation;
    return this.connection.name || name || code;
  }

  get type() {
    return this.connection.type ?? this.invitation.type;
  }

  rejectRequest() {
    return this.send(() => answer({ jsonParam: { id: this.invitation.id, isAccepted: 0 } }));
  }

  async resolveRequest() {
    const isDone = await this.send(() =>
      answer({ jsonParam: { id: this.invitation.id, isAccepted: 1 } }),
    );
    await this.showLink(isDone);
    return isDone;
  }

  /** With `preCheck` it only asks whether they may be connected, and with whom. */
  async connectRequest(ids: ConnectIds & { preCheck?: 1 }) {
    const isDone = await this.send(() => connect({ jsonParam: ids }));
    if (!ids.preCheck) await this.showLink(isDone);
    return isDone;
  }

  /** After a failure too, but without a wait: perhaps only the answer was lost. */
  private async showLink(isDone: boolean) {
    const refreshed = refreshUpstreams();
    if (isDone) await refreshed;
  }

  /** A failure is told here; whoever asks only hears that nothing came of it. */
  private async send(request: () => Promise<{ data?: Connection }>) {
    const isSameSession = captureSession();
    try {
      const { data } = await request();
      if (!isSameSession()) return false;
      runInAction(() => {
        this.connection = { ...this.connection, ...data };
      });
      return data?.val === true;
    } catch (error) {
      showError(error);
      return false;
    }
  }
}
