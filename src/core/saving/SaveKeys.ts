import { saveStep } from './saveStep';

/** For the steps that saved records of one kind can take. */
export class SaveKeys {
  constructor(private readonly kind: string) {}

  save<Reply>(
    record: number | string,
    step: string,
    send: (hashKey: string) => Promise<Reply>,
  ): Promise<Reply> {
    return saveStep(`${this.kind} ${record}`, step, send);
  }
}
