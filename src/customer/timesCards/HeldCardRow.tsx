import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { CardRow } from '../cardLists/CardRow';
import { PersonPicture } from '../PersonPicture';
import type { CustomerTimesCard } from './timesCardApi';

const PICTURE_SIZE = 50;

const tagOf = ({ flag, isPaid }: CustomerTimesCard) => {
  if (flag === 1) return undefined;
  return isPaid
    ? { text: t('cardUsedUp'), status: 'default' }
    : { text: t('cardUnpaid'), status: 'warning' };
};

interface Props {
  card: CustomerTimesCard;
  /** It stands among the cards of others. */
  showsHolder?: boolean;
  onPress: () => void;
}

/** A card in somebody's hands, with what is left of it. */
export function HeldCardRow({ card, showsHolder, onPress }: Props) {
  const { title, compName, mobile, avatar, gender, proDate, remainTimes, servGoods } = card;
  const uri = getUrlFromAllByHeight.docURLWithWH(avatar, PICTURE_SIZE, PICTURE_SIZE);
  return (
    <CardRow
      picture={
        showsHolder ? (
          <PersonPicture name={compName} uri={uri} gender={gender} size={PICTURE_SIZE} />
        ) : undefined
      }
      title={showsHolder ? compName : title}
      lines={[
        showsHolder ? title : servGoods?.name,
        showsHolder ? mobile : undefined,
        DateUtl.dateText(proDate),
      ]}
      figure={t('usesOf', { num: remainTimes })}
      tag={tagOf(card)}
      onPress={onPress}
    />
  );
}
