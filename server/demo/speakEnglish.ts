import { LanguageType } from '../../src/print/LanguageType';
import { nameLetters } from '../core/places/nameLetters';
import { rows, run, tellWritten } from '../core/records/db';
import { english } from './english';

function translated(value: unknown): unknown {
  if (typeof value === 'string') return english(value);
  if (Array.isArray(value)) return value.map(translated);
  if (!value || typeof value !== 'object') return value;
  const fields = Object.entries(value).map(([name, content]) => [name, translated(content)]);
  return Object.fromEntries(fields);
}

/** Goods, people and all that has a name get English ones, before anybody has worked in the shop. */
export function speakEnglish() {
  for (const { id, data } of rows<{ id: number; data: string }>('SELECT id, data FROM rec')) {
    if (!/[\u4e00-\u9fff]/.test(data)) continue;
    // Its paper too.
    const text = data.replaceAll(
      'printLanguage\\":\\"zh',
      `printLanguage\\":\\"${LanguageType.EN}`,
    );
    const record = translated(JSON.parse(text)) as Record<string, unknown>;
    const spelled = { ...record, ...nameLetters(record) };
    run('UPDATE rec SET data = ? WHERE id = ?', JSON.stringify(spelled), id);
  }
  run("UPDATE rec SET data = json_set(data, '$.language', 'en') WHERE kind = 'unit'");
  tellWritten('');
}
