import { traditional } from '../core/texts/traditional';

/** The languages in which a shop of one's own can begin, as the application's settings call them. */
export const SHOP_LANGUAGES = ['zh', 'zh-tw', 'en', 'ja', 'es', 'ru', 'th', 'ka'] as const;

export type ShopLanguage = (typeof SHOP_LANGUAGES)[number];

/** One thing's name in Chinese, English, Japanese, Spanish, Russian, Thai and Georgian. */
export type Name = readonly [string, string, string, string, string, string, string];

const WRITTEN: readonly ShopLanguage[] = ['zh', 'en', 'ja', 'es', 'ru', 'th', 'ka'];

export const nameIn = (language: ShopLanguage, name: Name) =>
  language === 'zh-tw' ? traditional(name[0]) : name[WRITTEN.indexOf(language)];

export const COLORS: [rgb: string, name: Name][] = [
  ['2b2b30', ['黑色', 'Black', 'ブラック', 'Negro', 'Чёрный', 'ดำ', 'შავი']],
  ['f4f4f0', ['白色', 'White', 'ホワイト', 'Blanco', 'Белый', 'ขาว', 'თეთრი']],
  ['a3a7ab', ['灰色', 'Grey', 'グレー', 'Gris', 'Серый', 'เทา', 'ნაცრისფერი']],
  ['efe6d5', ['米色', 'Beige', 'ベージュ', 'Beige', 'Бежевый', 'เบจ', 'ბეჟი']],
  ['6a4a3a', ['棕色', 'Brown', 'ブラウン', 'Marrón', 'Коричневый', 'น้ำตาล', 'ყავისფერი']],
  ['2b3a5c', ['藏青', 'Navy', 'ネイビー', 'Azul marino', 'Тёмно-синий', 'กรมท่า', 'მუქი ლურჯი']],
  ['4f719c', ['蓝色', 'Blue', 'ブルー', 'Azul', 'Синий', 'น้ำเงิน', 'ლურჯი']],
  ['2f5a4c', ['绿色', 'Green', 'グリーン', 'Verde', 'Зелёный', 'เขียว', 'მწვანე']],
  ['d9a441', ['黄色', 'Yellow', 'イエロー', 'Amarillo', 'Жёлтый', 'เหลือง', 'ყვითელი']],
  ['b3313a', ['红色', 'Red', 'レッド', 'Rojo', 'Красный', 'แดง', 'წითელი']],
  ['eab6c0', ['粉色', 'Pink', 'ピンク', 'Rosa', 'Розовый', 'ชมพู', 'ვარდისფერი']],
  ['7c5a9c', ['紫色', 'Purple', 'パープル', 'Morado', 'Фиолетовый', 'ม่วง', 'იისფერი']],
];

const numbers = (from: number, to: number, step = 1) =>
  Array.from({ length: (to - from) / step + 1 }, (_, index) => String(from + index * step));

const CHINESE_CHILDREN = ['52', '59', '66', '73', ...numbers(80, 170, 10)];

type SizesByLanguage = Partial<Record<ShopLanguage, string[]>>;

/** Each group of sizes, and where its labels say others. */
export const SIZES: [group: Name, sizes: string[], others?: SizesByLanguage][] = [
  [
    ['字母码', 'Letters', 'アルファベット', 'Letras', 'Буквенные', 'ตัวอักษร', 'ასოები'],
    ['XS', 'S', 'M', 'L', 'XL', 'XXL', '3XL'],
  ],
  [
    ['数字码', 'Numbers', '号数', 'Números', 'Российские', 'ตัวเลข', 'რიცხვები'],
    numbers(8, 20, 2),
    { ja: numbers(5, 17, 2).map((size) => `${size}号`), ru: numbers(42, 56, 2) },
  ],
  [
    ['欧码', 'European', 'ヨーロッパ', 'Europeas', 'Европейские', 'ยุโรป', 'ევროპული'],
    numbers(34, 60, 2),
  ],
  [
    ['腰围码', 'Waist', 'ウエスト', 'Cintura', 'Талия', 'เอว', 'წელი'],
    // Jeans come in each of them; wider ones in every second.
    [...numbers(25, 34), ...numbers(36, 40, 2)],
  ],
  [
    ['童装码', 'Children', 'キッズ', 'Infantiles', 'Детские', 'เด็ก', 'საბავშვო'],
    numbers(50, 164, 6),
    { zh: CHINESE_CHILDREN, 'zh-tw': CHINESE_CHILDREN },
  ],
  [['鞋码', 'Shoes', '靴', 'Calzado', 'Обувь', 'รองเท้า', 'ფეხსაცმელი'], numbers(35, 46)],
];

export const ONE_COLOR: Name = [
  '均色',
  'One colour',
  'カラー共通',
  'Color único',
  'Один цвет',
  'สีเดียว',
  'ერთი ფერი',
];

export const ONE_SIZE: Name = [
  '均码',
  'One size',
  'フリーサイズ',
  'Talla única',
  'Один размер',
  'ฟรีไซซ์',
  'ერთი ზომა',
];

export const USUAL_COLORS: Name = [
  '常用色',
  'Colours',
  'カラー',
  'Colores',
  'Цвета',
  'สี',
  'ფერები',
];

export const CLASSES: [heading: Name, classes: Name[]][] = [
  [
    ['上装', 'Tops', 'トップス', 'Partes de arriba', 'Верх', 'เสื้อ', 'ზედა'],
    [
      ['T恤', 'T-shirts', 'Tシャツ', 'Camisetas', 'Футболки', 'เสื้อยืด', 'მაისურები'],
      ['衬衫', 'Shirts', 'シャツ', 'Camisas', 'Рубашки', 'เสื้อเชิ้ต', 'პერანგები'],
      ['毛衣', 'Knitwear', 'ニット', 'Jerséis', 'Трикотаж', 'เสื้อไหมพรม', 'ნაქსოვი'],
      ['外套', 'Jackets', 'アウター', 'Chaquetas', 'Куртки', 'เสื้อนอก', 'ქურთუკები'],
    ],
  ],
  [
    ['下装', 'Bottoms', 'ボトムス', 'Partes de abajo', 'Низ', 'ท่อนล่าง', 'ქვედა'],
    [
      ['裤子', 'Trousers', 'パンツ', 'Pantalones', 'Брюки', 'กางเกง', 'შარვლები'],
      ['裙子', 'Skirts', 'スカート', 'Faldas', 'Юбки', 'กระโปรง', 'ქვედაბოლოები'],
    ],
  ],
  [
    ['连身装', 'One-piece', 'オールインワン', 'De una pieza', 'Цельное', 'ชุดชิ้นเดียว', 'მთლიანი'],
    [
      ['连衣裙', 'Dresses', 'ワンピース', 'Vestidos', 'Платья', 'เดรส', 'კაბები'],
      ['连体裤', 'Jumpsuits', 'コンビネゾン', 'Monos', 'Комбинезоны', 'จัมป์สูท', 'კომბინეზონები'],
    ],
  ],
  [
    ['配饰', 'Accessories', '小物', 'Complementos', 'Аксессуары', 'เครื่องแต่งกาย', 'აქსესუარები'],
    [
      ['鞋', 'Shoes', '靴', 'Zapatos', 'Обувь', 'รองเท้า', 'ფეხსაცმელი'],
      ['包', 'Bags', 'バッグ', 'Bolsos', 'Сумки', 'กระเป๋า', 'ჩანთები'],
    ],
  ],
];

export const SEASONS: Name[] = [
  ['春季', 'Spring', '春', 'Primavera', 'Весна', 'ใบไม้ผลิ', 'გაზაფხული'],
  ['夏季', 'Summer', '夏', 'Verano', 'Лето', 'ฤดูร้อน', 'ზაფხული'],
  ['秋季', 'Autumn', '秋', 'Otoño', 'Осень', 'ใบไม้ร่วง', 'შემოდგომა'],
  ['冬季', 'Winter', '冬', 'Invierno', 'Зима', 'ฤดูหนาว', 'ზამთარი'],
];

export const UNITS: Name[] = [
  ['件', 'pc', '点', 'ud.', 'шт.', 'ชิ้น', 'ც.'],
  ['双', 'pair', '足', 'par', 'пара', 'คู่', 'წყვილი'],
];

/**
 * Customers on whose files the second one stands pay it. The last two wait for whoever needs them. None is called as the price
 * on the tag, which all goods have.
 */
export const PRICE_TYPES: Name[] = [
  ['零售价', 'Retail price', '小売価格', 'Precio de venta', 'Розничная', 'ราคาปลีก', 'საცალო'],
  [
    '指定客户价',
    'Price for chosen customers',
    '指定顧客価格',
    'Precio para clientes elegidos',
    'Цена для избранных клиентов',
    'ราคาสำหรับลูกค้าที่เลือก',
    'რჩეული კლიენტების ფასი',
  ],
  ['批发价', 'Wholesale price', '卸価格', 'Precio mayorista', 'Оптовая цена', 'ราคาส่ง', 'საბითუმო'],
  ['价格四', 'Price 4', '価格4', 'Precio 4', 'Цена 4', 'ราคา 4', 'ფასი 4'],
  ['价格五', 'Price 5', '価格5', 'Precio 5', 'Цена 5', 'ราคา 5', 'ფასი 5'],
];

export const LEVELS: Name[] = [
  ['普通会员', 'Customer', '一般', 'Cliente', 'Покупатель', 'ทั่วไป', 'მყიდველი'],
  ['银卡', 'Silver', 'シルバー', 'Plata', 'Серебро', 'เงิน', 'ვერცხლი'],
  ['金卡', 'Gold', 'ゴールド', 'Oro', 'Золото', 'ทอง', 'ოქრო'],
];

export const INCOME: Name[] = [
  [
    '其他收入',
    'Other income',
    'その他の収入',
    'Otros ingresos',
    'Прочий доход',
    'รายรับอื่น',
    'სხვა შემოსავალი',
  ],
];

export const EXPENSES: Name[] = [
  ['房租', 'Rent', '家賃', 'Alquiler', 'Аренда', 'ค่าเช่า', 'ქირა'],
  ['水电费', 'Utilities', '光熱費', 'Suministros', 'Коммунальные', 'ค่าน้ำค่าไฟ', 'კომუნალური'],
  ['工资', 'Wages', '給料', 'Sueldos', 'Зарплата', 'ค่าจ้าง', 'ხელფასი'],
  [
    '其他支出',
    'Other expenses',
    'その他の支出',
    'Otros gastos',
    'Прочие расходы',
    'รายจ่ายอื่น',
    'სხვა ხარჯი',
  ],
];

/** What a bill holds beside goods, by its code. */
export const SPECIAL_GOODS: [code: string, name: Name, negative: number][] = [
  ['66666', ['积分抵扣', 'Points', 'ポイント', 'Puntos', 'Баллы', 'แต้ม', 'ქულები'], 1],
  [
    '00000',
    ['优惠', 'Rounded off', '端数値引き', 'Redondeo', 'Округление', 'ปัดเศษ', 'დამრგვალება'],
    1,
  ],
  [
    '00008',
    [
      '其他费用',
      'Other costs',
      'その他の費用',
      'Otros costes',
      'Доплаты',
      'ค่าใช้จ่ายอื่น',
      'სხვა ხარჯი',
    ],
    0,
  ],
  [
    '00010',
    [
      '扫码移除',
      'Scanned off',
      'スキャンで削除',
      'Quitado al leer',
      'Убрано сканером',
      'สแกนออก',
      'სკანერით მოხსნილი',
    ],
    0,
  ],
];

export const CASH: Name = ['现金', 'Cash', '現金', 'Efectivo', 'Наличные', 'เงินสด', 'ნაღდი'];
/** What customers pay by card arrives where rent and suppliers are paid from. */
export const BANK: Name = [
  '银行卡',
  'Card & bank',
  'カード・銀行',
  'Tarjeta y banco',
  'Карта и банк',
  'บัตรและธนาคาร',
  'ბარათი და ბანკი',
];
export const WECHAT: Name = ['微信', 'WeChat', 'WeChat', 'WeChat', 'WeChat', 'WeChat', 'WeChat'];
export const ALIPAY: Name = ['支付宝', 'Alipay', 'Alipay', 'Alipay', 'Alipay', 'Alipay', 'Alipay'];

export const POSITIONS = {
  boss: ['老板', 'Owner', 'オーナー', 'Propietario', 'Владелец', 'เจ้าของ', 'მფლობელი'],
  manager: ['店长', 'Manager', '店長', 'Encargado', 'Управляющий', 'ผู้จัดการ', 'მენეჯერი'],
  clerk: [
    '店员',
    'Sales assistant',
    '販売員',
    'Dependiente',
    'Продавец',
    'พนักงานขาย',
    'გამყიდველი',
  ],
  trainee: ['实习店员', 'Trainee', '研修生', 'En prácticas', 'Стажёр', 'ฝึกงาน', 'სტაჟიორი'],
  warehouse: ['仓管', 'Stockkeeper', '倉庫係', 'Almacén', 'Кладовщик', 'พนักงานคลัง', 'მესაწყობე'],
} satisfies Record<string, Name>;
