import { expect, test } from 'vitest';
import { FILE_VERSION, noteFileVersion, run, tellWritten } from '../core/records/db';
import { get } from '../core/records/record';
import { entriesOf } from '../standing/entries';
import { upgradeFile } from '../upgradeFile';
import { bringBack, sell } from './deeds';
import { planShop } from './openStory';
import { HERE } from './people';

const OWNER = { id: '', unitId: 1, shopId: HERE, userId: 101, isBoss: true, origin: '' };
const open = planShop();

test('what an upgrade writes into returns is known at once, also of customers whom it has read before', () => {
  open();
  const { id } = bringBack(sell({ goods: { shirt: 1 } }));
  const { compId } = get('sale', id, OWNER);
  run(
    `UPDATE rec SET data = json_set(data, '$.score', -5, '$.form.deductScore', json('false')) WHERE id = ?`,
    id,
  );
  tellWritten('');
  const takesPoints = () => entriesOf(compId).find((one) => one.id === id)?.points?.takes?.score;
  expect(takesPoints()).toBe(false);
  // From here an upgrade reads all customers, and then says of their returns which points these took.
  noteFileVersion(FILE_VERSION - 5);
  upgradeFile();
  expect(takesPoints()).toBe(true);
});
