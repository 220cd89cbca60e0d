import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { RadioList } from '../../../components/picker/RadioList';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { exampleText } from '../../../core/texts/exampleText';
import { type TextKey, t } from '../../../core/texts/i18n';
import { captioned } from '../../../core/texts/punctuation';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { ApplicableShop } from './ApplicableShop';
import { ConsumeRatioStore, CouponRounding } from './ConsumeRatioStore';
import type { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';
import { CouponRulePage } from './CouponRulePage';

const { Round, Ceil, Floor } = CouponRounding;

const ROUNDINGS: [mode: string, title: TextKey, example: TextKey][] = [
  [Round, 'round', 'roundTip1'],
  [Ceil, 'roundUp', 'roundTip2'],
  [Floor, 'roundDown', 'roundTip3'],
];

interface Params {
  sendCouponsStore: ConsumerToSendCouponsStore;
}

/** A share of each sale comes back as a coupon. */
export const ConsumeRatioScreen = observer(function ConsumeRatioScreen(props: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ConsumeRatioStore(props.route.params.sendCouponsStore));
  const { applicableEditable, applicableAll } = store.plans;
  const notes = [t('couponsTip1'), t('couponsTip2'), t('couponsTip3')];
  return (
    <CouponRulePage {...props} store={store} title={t('freeCouForPerCon')}>
      <ApplicableShop
        editable={applicableEditable}
        applicableAll={applicableAll}
        onChange={(isForAll) => store.chooseShops(isForAll)}
      />
      <SeparatorLine height={10} transparent />
      <FormEditorCell
        type="num"
        title={t('sendScale')}
        placeholder={t('inputSendScale')}
        value={store.percent}
        valSubfix="%"
        negativeEnable={false}
        readOnly={!applicableEditable}
        onValueChange={(text) => {
          store.setPercent(text);
          // What was cut off must not stay on show.
          const isCut = text !== '' && Number(text) !== Number(store.percent);
          return isCut && { errorMessage: t('inputLimitNumber'), echoValue: store.percent };
        }}
      />
      <Text style={styles.caption}>{t('selRoundMethodOfGiftAmount')}</Text>
      <RadioList
        value={store.roundMode}
        disable={!applicableEditable}
        itemStyle={styles.rounding}
        onValueChanged={(_index, mode) => store.setRoundMode(mode)}
      >
        {ROUNDINGS.map(([mode, title, example]) => (
          <View key={mode} style={styles.texts}>
            <Text style={styles.title}>{t(title)}</Text>
            <Text style={styles.example}>{exampleText(example)}</Text>
          </View>
        ))}
      </RadioList>
      <Text style={styles.notes}>
        {captioned(t('pleaseTakeNotice'), `\n\n${notes.join('\n')}`)}
      </Text>
    </CouponRulePage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    caption: { ...text.note, paddingHorizontal: 20, paddingTop: 16, paddingBottom: 8 },
    rounding: {
      minHeight: 56,
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { gap: 4 },
    title: text.body,
    example: text.note,
    notes: { ...text.note, paddingHorizontal: 20, paddingVertical: 16 },
  });
}
