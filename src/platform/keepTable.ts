import { keepFile } from './keepFile';

/** Hands over a table by its title; which kind of file it is, its server has chosen. */
export function keepTable(address: string, title: string) {
  const [ending = '.csv'] = /\.\w+$/.exec(address.split('?')[0]) ?? [];
  return keepFile(address, title + ending);
}
