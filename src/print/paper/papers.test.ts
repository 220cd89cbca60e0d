import iconv from 'iconv-lite';
import { expect, test } from 'vitest';
import { BillPrintParser, gb18030 } from '../BillPrintParser';
import { LanguageType } from '../LanguageType';
import { paperPictures } from './drawing';
import { escaped, markupOf } from './markup';

const onPaper = (language: LanguageType, text: string) =>
  markupOf({ language, width: 32, pause: 0 }, [escaped(text)]);

async function printed(markup: string) {
  const [commands] = await BillPrintParser.parseXml(markup);
  return Buffer.from(commands, 'base64');
}

test.each([
  ['a Thai receipt', LanguageType.TH, 'เสื้อ', 'tis620'],
  ['a Korean receipt', LanguageType.KO, '셔츠', 'ksc5601'],
  ['an English receipt in Seoul', LanguageType.EN, '김민지', 'ksc5601'],
  ['a Chinese receipt in Bangkok', LanguageType.ZH, 'สมชาย', 'tis620'],
])(
  '%s has the Chinese names of goods beside its own letters',
  async (_name, language, word, encoding) => {
    const markup = onPaper(language, `${word} 衬衫`);
    const bytes = await printed(markup);
    expect(bytes.includes(iconv.encode('衬', 'gb18030'))).toBe(true);
    expect(bytes.includes(iconv.encode(word.slice(0, 1), encoding))).toBe(true);
    expect(bytes.includes('?')).toBe(false);
    expect(paperPictures(markup)[0]).toContain('衬');
    expect(paperPictures(markup)[0]).toContain(word.slice(0, 1));
  },
);

test.each(['김민지', 'Қуаныш', '𠮷野', 'ნინო', 'محمد'])(
  'a phone shows %s, which Chinese printers can’t say, as it is written',
  (name) => {
    const head = { language: LanguageType.ZH, width: 32, pause: 0 };
    expect(markupOf(head, [name])).not.toContain(name);
    const [picture] = paperPictures(markupOf({ ...head, isPicture: true }, [name]));
    expect(picture.replace(/<[^>]+>/g, '').trim()).toBe(name);
  },
);

test.each(['ขอบคุณ', 'ნინო', 'محمد'])('a picture has %s as its font joins it', (word) => {
  const head = { language: LanguageType.EN, width: 32, pause: 0, isPicture: true };
  expect(paperPictures(markupOf(head, [word]))[0]).toContain(`>${word}</tspan>`);
});

test('commands from any server hold only signs that printers have', () => {
  expect(iconv.decode(Buffer.from(gb18030('TEXT 24 0 12 12 Größe Pantalón™')), 'gb18030')).toBe(
    'TEXT 24 0 12 12 Grosse PantalonTM',
  );
});

test.each([
  ['a letter with a sign that printers lack is the plain one', 'Nguyễn Łódź', 'Nguyen L'],
  ['a rare name shows that something is missing', '𠮷野', '□野'],
  ['a trade mark is spelled', 'Lino™', 'LinoTM'],
  ['a currency has a gap only before its amount', '₸350, 350 ₸.', 'KZT 350, 350 KZT.'],
  ['Georgian names are in Latin letters', 'თბილისი, შავი პერანგი', 'tbilisi, shavi perangi'],
])('%s', async (_reason, text, shown) => {
  expect(
    (await printed(onPaper(LanguageType.ZH, text))).includes(iconv.encode(shown, 'gb18030')),
  ).toBe(true);
});

test.each([
  ['Russian', LanguageType.RU, 'Цена', 'cp866'],
  ['accented', LanguageType.EN, 'ñíßÁ', 'cp1252'],
])(
  '%s letters are as wide as plain ones, beside Chinese names too',
  async (_name, language, word, encoding) => {
    const markup = onPaper(language, `${word} 衬衫`);
    const bytes = await printed(markup);
    expect(bytes.includes(iconv.encode(word, encoding))).toBe(true);
    expect(bytes.includes(iconv.encode('衬衫', 'gb18030'))).toBe(true);
    const [first, second] = [...paperPictures(markup)[0].matchAll(/x="(\d+)">/g)];
    expect(Number(second[1]) - Number(first[1])).toBe(12);
  },
);
