import type { MqttClient } from 'mqtt';
import type { MqttInfo } from './CloudDeviceStore';

/** What a scanner has read, and when the server sent it. */
interface ScannerMessage {
  message?: string;
  paras?: { serverTimestamp?: number };
}

interface Callbacks {
  onMqttConnected(): void;
  onMqttOffLine(): void;
  onError(error: Error): void;
  onReceivedMessage(message: ScannerMessage): void;
}

const CONNECT_TIMEOUT_MS = 15_000;

/** One connection to the broker. Whoever uses it decides when to try again. */
export class MqttService {
  private client?: MqttClient;
  private starts = 0;
  private callbacks?: Callbacks;

  setupCb(callbacks: Callbacks) {
    this.callbacks = callbacks;
  }

  isConnected() {
    return Boolean(this.client?.connected);
  }

  /** Opens a connection; a former one says nothing more. */
  async start({ connectInfo }: MqttInfo, topic: string) {
    this.end();
    const { starts } = this;
    // Nobody needs the library who has no such scanner.
    const { connect } = await import('mqtt');
    if (starts !== this.starts) return;
    const { url, clientId, username, password } = connectInfo;
    const client = connect(url, {
      clientId,
      username,
      password,
      reconnectPeriod: 0,
      connectTimeout: CONNECT_TIMEOUT_MS,
      // Its other timers are a script of their own, which phones lack.
      timerVariant: 'native',
    });
    this.client = client;
    const ifCurrent =
      <Arguments extends unknown[]>(report: (...given: Arguments) => void) =>
      (...given: Arguments) => {
        if (this.client === client) report(...given);
      };
    client.on(
      'connect',
      ifCurrent(() => {
        client.subscribe(topic);
        this.callbacks?.onMqttConnected();
      }),
    );
    client.on(
      'close',
      ifCurrent(() => {
        this.client = undefined;
        this.callbacks?.onMqttOffLine();
      }),
    );
    client.on(
      'error',
      ifCurrent((error: Error) => this.callbacks?.onError(error)),
    );
    client.on(
      'message',
      ifCurrent((_topic: string, payload: Uint8Array) => {
        const message = messageIn(payload);
        if (message) this.callbacks?.onReceivedMessage(message);
      }),
    );
  }

  end() {
    this.starts += 1;
    const { client } = this;
    this.client = undefined;
    client?.on('error', () => undefined);
    client?.end(true);
  }
}

function messageIn(payload: Uint8Array): ScannerMessage | undefined {
  try {
    const content = JSON.parse(new TextDecoder().decode(payload));
    return typeof content?.message === 'string' ? content : undefined;
  } catch {
    return undefined;
  }
}
