import type { ListParams } from '../../components/list/ListBaseStore';
import { newHashKey } from '../../core/saving/newHashKey';
import type { SaveKey } from '../../core/saving/SaveKey';
import { operation, type Rows } from '../../net/operation';

/** What is kept beside a customer's own record. */
export interface CareRecord {
  id?: number;
  custId?: number;
}

interface Methods {
  list: string;
  save: string;
  remove: string;
  /** Gives all of one record, where the list doesn't. */
  detail?: string;
  /** What the list calls the customer. */
  owner?: 'custId' | 'compId';
}

/** The server's operations on one kind of such records. */
export function careRecords<Row extends CareRecord>(methods: Methods) {
  const { owner = 'custId' } = methods;
  const list = operation<Rows<Row>>(methods.list);
  const save = operation<{ val: number }>(methods.save);
  const remove = operation(methods.remove);
  const detail = methods.detail && operation<Row>(methods.detail);

  async function read(id: number, custId?: number): Promise<Row | undefined> {
    if (detail) return (await detail({ jsonParam: { id, wrapper: true } })).data;
    const { data } = await list({ pageNo: 1, pageSize: 0, jsonParam: { [owner]: custId } });
    return data.rows?.find((row) => row.id === id);
  }

  return {
    page: (custId: number, params: ListParams) =>
      list({ ...params, jsonParam: { [owner]: custId } }),

    /** Fields that aren't given stay as they are, also on a server that replaces records. */
    async save({ id, ...fields }: Partial<Row>, key: SaveKey): Promise<number> {
      const send = async (form: object) => (await save({ jsonParam: form })).data.val;
      // A change comes to the same when it is done twice; only a new record could be there twice.
      if (id) {
        const known = await read(id, fields.custId);
        return send({ ...known, ...fields, id, hashKey: newHashKey() });
      }
      return key.save((hashKey, savedId) => send({ ...fields, id: savedId ?? '', hashKey }));
    },

    remove: (id: number) => remove({ jsonParam: { id } }),
  };
}

export type CareApi<Row extends CareRecord> = ReturnType<typeof careRecords<Row>>;
