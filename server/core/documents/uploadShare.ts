import { refuse, type Session } from '../people/session';
import { freeSpace, run, value } from '../records/db';
import { dateText } from '../records/record';

/** The photos of five thousand new goods. */
const MOST_A_DAY = 2e9;
/** Sales need little, but that they need. */
const KEPT_FREE = 1e9;

/** Nobody fills the disk of all with photos and films. */
export function noteUpload(bytes: number, { unitId }: Session) {
  if (freeSpace() < KEPT_FREE) refuse('服务器磁盘空间不足，暂时不能上传图片和视频');
  const name = `uploads ${unitId} ${dateText()}`;
  const known = value('SELECT num FROM counter WHERE name = ?', name) ?? 0;
  if (known + bytes > MOST_A_DAY) refuse('今天上传的图片和视频过多，请明天再上传');
  if (!known) run('DELETE FROM counter WHERE name GLOB ?', `uploads ${unitId} *`);
  run('INSERT INTO counter VALUES(?1, ?2) ON CONFLICT DO UPDATE SET num = num + ?2', name, bytes);
}
