import type { Fields } from '../core/forms/form';
import type { Condition } from '../core/records/record';

/** Only records that have the style among their lines, where a list asks for one. */
export const withStyle =
  (lines: 'billDetails' | 'details') =>
  ({ tenantSpuId }: Fields<'tenantSpuId'>): Condition[] =>
    Number(tenantSpuId) > 0
      ? [
          [
            `EXISTS (SELECT 1 FROM json_each(data, '$.${lines}') line
             WHERE json_extract(line.value, '$.tenantSpuId') = ?)`,
            Number(tenantSpuId),
          ],
        ]
      : [];
