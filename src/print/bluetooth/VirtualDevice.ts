import { failure } from './labFailure';

/** A printer or scan gun in the room. */
export class VirtualDevice {
  bonded = true;
  isOn = true;
  /** Answers whether it keeps up. */
  canAnswer = true;
  /** The connection breaks after so many bytes. */
  breaksAfter = Number.POSITIVE_INFINITY;
  /** Over Low Energy: it takes data, and says its address. */
  isWritable = true;
  tellsAddress = true;
  isConnected = false;
  /** The phone's system uses it, too, as a keyboard. */
  isKeyboard = false;
  listener?: (text: string) => void;
  /** Hears that the connection is gone. */
  onDrop?: () => void;
  /** How often it was asked whether it keeps up. */
  questions = 0;
  private bytes: number[] = [];

  constructor(
    readonly address: string,
    readonly name: string,
  ) {}

  /** What lies on the paper, without the questions that were asked in between. */
  get received() {
    return Uint8Array.from(this.bytes);
  }

  get text() {
    return new TextDecoder('gb18030').decode(this.received);
  }

  tearOff() {
    this.bytes = [];
  }

  /** What a scan gun reads, or a part of it. */
  say(text: string) {
    if (this.isConnected) this.listener?.(text);
  }

  drop() {
    const { isConnected, onDrop } = this;
    this.isConnected = false;
    this.listener = undefined;
    if (isConnected) onDrop?.();
  }

  switchOff() {
    this.isOn = false;
    this.drop();
  }

  take(data: Uint8Array) {
    const [first, second, number] = data;
    if (data.length === 3 && first === 16 && second === 7) {
      this.questions += 1;
      if (this.canAnswer) this.listener?.(`S${String.fromCharCode(number)}`);
      return;
    }
    const room = this.breaksAfter - this.bytes.length;
    this.bytes.push(...data.slice(0, Math.max(room, 0)));
    if (room >= data.length) return;
    this.drop();
    throw failure('WRITE_FAILED');
  }
}
