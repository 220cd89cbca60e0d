import { stores } from '../stores';

let lastTime = 0;

/**
 * No two saves get the same one, however quickly they follow each other. Tills that share a login save
 * within one millisecond, too: what lies below that is left to chance.
 */
function nextTime() {
  lastTime = Math.max(Date.now(), lastTime + 1);
  return lastTime + Math.random().toFixed(6).slice(1);
}

/** Names a save to the server, which does the same key only once. */
export const newHashKey = () => ['Quillo', stores.userStore.user?.deviceNo, nextTime()].join(' ');
