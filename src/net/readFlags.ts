import type { Json } from '../core/Json';

const STATE = /^-?\d$/;

function readFlag(record: Json) {
  if (record?.id && STATE.test(record.flag)) record.flag = Number(record.flag);
}

/** Whether a record is in use stands in its `flag`. Where a server says "1", it means the number. */
export function readFlags(data: Json) {
  readFlag(data);
  readFlag(data?.main);
  if (Array.isArray(data?.rows)) data.rows.forEach(readFlag);
}
