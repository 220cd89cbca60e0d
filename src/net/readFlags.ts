const STATE = /^-?\d$/;

interface Flagged {
  id?: unknown;
  flag?: unknown;
}

function readFlag(record?: Flagged) {
  if (record?.id && STATE.test(String(record.flag))) record.flag = Number(record.flag);
}

/** Whether a record is in use stands in its `flag`. Where a server says "1", it means the number. */
export function readFlags(data?: Flagged & { main?: Flagged; rows?: unknown }) {
  readFlag(data);
  readFlag(data?.main);
  if (Array.isArray(data?.rows)) data.rows.forEach(readFlag);
}
