import { SaveKey } from './SaveKey';

/** For steps that saved records can take: each keeps its key until it is done. */
export class SaveKeys {
  private readonly keys = new Map<string, Map<string, SaveKey>>();

  async save<Reply>(
    record: number | string,
    step: string,
    send: (hashKey: string) => Promise<Reply>,
  ): Promise<Reply> {
    const id = String(record);
    const steps = this.keys.get(id) ?? new Map<string, SaveKey>();
    this.keys.set(id, steps);
    const key = steps.get(step) ?? new SaveKey();
    steps.set(step, key);
    const reply = await key.save(send);
    // The record has moved on: a former step that lost its answer is meant anew from now on.
    this.keys.delete(id);
    return reply;
  }

  clear() {
    this.keys.clear();
  }
}
