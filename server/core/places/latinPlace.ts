import { syllables } from './pinyin';

/** Places that have another name abroad than their letters give. */
const KNOWN: Record<string, string> = {
  内蒙古: 'Inner Mongolia',
  西藏: 'Tibet',
  陕西: 'Shaanxi',
  香港: 'Hong Kong',
  澳门: 'Macao',
  哈尔滨: 'Harbin',
  呼和浩特: 'Hohhot',
  乌鲁木齐: 'Urumqi',
  拉萨: 'Lhasa',
  台北: 'Taipei',
  高雄: 'Kaohsiung',
};

const KIND = /(特别行政区|自治[区州县旗]|地区|[省市区县盟旗乡镇])$/;
const PEOPLES =
  /(蒙古族?|回族|藏族|维吾尔族?|苗族|彝族|壮族|布依族|朝鲜族|满族|侗族|瑶族|白族|土家族|哈尼族|哈萨克族?|傣族|黎族|傈僳族|佤族|畲族|拉祜族|水族|东乡族|纳西族|景颇族|柯尔克孜族?|土族|达斡尔族?|仫佬族|羌族|布朗族|撒拉族|毛南族|仡佬族|锡伯族?|塔吉克族?|怒族|保安族|裕固族|独龙族|普米族|各族)+$/;

/** What is left without an ending, as long as that is a name: a single sign is none. */
function without(ending: RegExp, name: string) {
  const rest = name.replace(ending, '');
  return rest.length > 1 ? rest : name;
}

/** A place as it stands on maps in other languages: "Zhejiang", "Xi’an". */
export function latinPlace(label: string) {
  const place = without(KIND, label);
  const name = label.includes('自治') && !KNOWN[place] ? without(PEOPLES, place) : place;
  const letters = syllables(name)
    .map((syllable, index) => (index && /^[aoe]/.test(syllable) ? `’${syllable}` : syllable))
    .join('');
  return KNOWN[name] ?? letters.charAt(0).toUpperCase() + letters.slice(1);
}
