import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { DiscountCell } from '../../components/form/DiscountCell';
import { FormEditorCell, type FormEditorCellProps } from '../../components/form/FormEditorCell';
import { RemarkView } from '../../components/form/RemarkView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { divide, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import type { CouponChoice } from '../../marketing/coupons/choosing/CommonSelectCouponsStore';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CareEditorPage } from '../care/CareEditorPage';
import { SVIPRankEditStore } from './SVIPRankEditStore';

/** The store keeps tenths, as coupons do. */
const TenthsCell = ({ value, onValueChange, ...props }: FormEditorCellProps) => (
  <DiscountCell
    {...props}
    isInTenths
    value={value && times(value, 10)}
    onValueChange={(paid) => onValueChange?.(paid && String(divide(paid, 10)))}
  />
);

type NumberRow = [
  title: TextKey,
  placeholder: TextKey,
  value: unknown,
  change: (text: string) => void,
  isRequired?: boolean,
];

/** Makes a rank that customers can buy. */
export const SVIPRankEditScreen = observer(function SVIPRankEditScreen(props: ScreenProps) {
  const [store] = useState(() => new SVIPRankEditStore());
  const { propMap, couponsNum } = store;
  const points: NumberRow = [
    'rankScore',
    'pleaseInput',
    propMap.get('score'),
    (text) => store.setScore(text),
  ];
  const numbers: NumberRow[] = [
    ['price', 'inputPrice', propMap.get('price'), (text) => store.setPrice(text), true],
    [
      'rankMonths',
      'inputRankMonths',
      propMap.get('effectiveMonths'),
      (text) => store.setEffectiveMonths(text),
      true,
    ],
    ['rankDiscount', 'inputRankDiscount', store.discount, (text) => store.setDiscount(text)],
    ...(stores.commonStore.useScore ? [points] : []),
    ['rankGiftMoney', 'pleaseInput', propMap.get('giftMoney'), (text) => store.setGiftMoney(text)],
  ];

  const chooseCoupons = () =>
    props.navigation.navigate('CommonSelectCouponsScreen', {
      selected: store.couponChoice,
      onConfirm: (choice: CouponChoice[]) => store.setCoupons(choice),
    });

  return (
    <CareEditorPage
      {...props}
      title={t('newPaidRank')}
      hasChanges={() => propMap.size > 0}
      fault={() => undefined}
      save={() => store.submit()}
    >
      <FormEditorCell
        title={t('name')}
        required
        maxLength={longestName(20)}
        value={propMap.get('name') as string}
        placeholder={t('inputName')}
        onValueChange={(text) => store.setName(text)}
        showSeparator
      />
      {numbers.map(([title, placeholder, value, change, required]) => {
        const Cell = title === 'rankDiscount' ? TenthsCell : FormEditorCell;
        return (
          <Cell
            key={title}
            title={t(title)}
            type="num"
            required={required}
            value={value as number}
            placeholder={t(placeholder)}
            onValueChange={change}
            showSeparator
          />
        );
      })}
      <FormEditorCell
        title={t('rankCoupons')}
        value={couponsNum ? t('piecesOf', { num: couponsNum }) : undefined}
        placeholder={t('pleaseSelect')}
        onPress={chooseCoupons}
      />
      <SeparatorLine height={10} transparent />
      <RemarkView
        value={propMap.get('rem') as string}
        onChangeText={(text) => store.setRem(text)}
      />
    </CareEditorPage>
  );
});
