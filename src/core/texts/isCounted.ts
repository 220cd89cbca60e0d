/** What is counted one by one, by the languages in which shops name it. */
const COUNTED = [
  '件 条 條 双 雙 个 個 只 隻 套 对 對 顶 頂 副 组 組 枚 张 張 把 包 盒 箱 打 手 积分 積分',
  '点 足 着 本 セット ポイント',
  'pc pcs piece pieces pr pair pairs set sets pack packs box boxes dozen point points',
  'ud uds unidad unidades pza pzas pieza piezas par pares juego juegos conjunto conjuntos punto puntos',
  'шт штука пара пар комплект компл набор балл балла баллов',
  'ชิ้น ตัว คู่ ชุด แต้ม',
  'ც ცალი წყვილი კომპლექტი ქულა',
].flatMap((units) => units.split(' '));

/** Nobody weighs or measures what has this unit. Of names that only the shop knows one can't tell. */
export const isCounted = (unit: string) =>
  COUNTED.includes(unit.trim().toLowerCase().replace(/\.$/, ''));
