import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { DiscountCell } from '../../components/form/DiscountCell';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { RemarkView } from '../../components/form/RemarkView';
import { DatePicker } from '../../components/picker/DatePicker';
import { lunarCalendar } from '../../components/picker/lunarCalendar';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { likelyBirthday } from '../likelyBirthday';
import { OpeningBalanceCell } from '../OpeningBalanceCell';
import type { ConfigItem } from './ConfigItem';
import { CustomerPageConfig, lunarParts } from './CustomerPageConfig';
import type { SupplierPageConfig } from './SupplierPageConfig';

interface Props {
  page: CustomerPageConfig | SupplierPageConfig;
  item: ConfigItem;
  onChoose: (item: ConfigItem) => void;
}

/** One row of the page of a customer or supplier. */
export const PartyRow = observer(function PartyRow({ page, item, onChoose }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { kind, title, options, value, isClosed } = item;
  if (kind === 'switch') return <SwitchRow page={page} item={item} />;
  if (kind === 'birthday') return <BirthdayRow item={item} isReadOnly={!page.isEditable} />;
  if (kind === 'remark') {
    return (
      <RemarkView
        style={styles.remark}
        value={value}
        maxLength={256}
        editable={!isClosed}
        onChangeText={(text) => item.set(text)}
      />
    );
  }
  const isChoice = kind === 'choice' && !isClosed;
  const fault = item.refusal ?? item.unique?.msg;
  if (item.key === 'balance' || item.key === 'openingMoney') {
    return (
      <OpeningBalanceCell
        title={t(title)}
        value={String(value)}
        placeholder={options.placeholder && t(options.placeholder)}
        isSupplier={!(page instanceof CustomerPageConfig)}
        onValueChange={(text) => page.type(item, text)}
        fault={fault}
      />
    );
  }
  const Cell = item.key === 'discount' ? DiscountCell : FormEditorCell;
  return (
    <Cell
      required={options.isRequired && page.isEditable}
      title={t(title)}
      value={value}
      placeholder={isClosed || !options.placeholder ? undefined : t(options.placeholder)}
      maxLength={options.maxLength}
      type={options.type}
      valSubfix={options.unit}
      negativeEnable={false}
      readOnly={isClosed}
      onPress={isChoice ? () => onChoose(item) : undefined}
      onValueChangeCheck={(text) => {
        page.watch(item, text);
        return undefined;
      }}
      onValueChange={(text) => page.type(item, text)}
      fault={fault}
    />
  );
});

const SwitchRow = observer(function SwitchRow({ page, item }: Omit<Props, 'onChoose'>) {
  async function turn(isOn: boolean) {
    try {
      if (item.key === 'flag') {
        await withLoading(() => page.switchUse(item, isOn));
        Toast.show(t(isOn ? 'openSuccess' : 'stopSuccess'));
      } else if (page instanceof CustomerPageConfig) {
        const refusal = await withLoading(() => page.switchMember(item, isOn));
        if (refusal) Toast.show(t(refusal));
      }
    } catch (error) {
      showError(error as Error);
    }
  }
  return (
    <FormSwitchCell
      title={t(item.title)}
      value={Number(item.paramValue) === 1}
      readOnly={item.isClosed}
      onValueChange={turn}
    />
  );
});

const BirthdayRow = observer(function BirthdayRow(props: {
  item: ConfigItem;
  isReadOnly: boolean;
}) {
  const { item, isReadOnly } = props;
  const lunar = item.isLunar && item.value ? lunarParts(item.value) : undefined;
  const shown = lunar ? lunarCalendar.text(lunar) : DateUtl.dateText(item.value);
  const title = t(item.isLunar ? 'lunarCalendarBir' : 'solarCalendarBir');
  if (isReadOnly) return <FormEditorCell readOnly title={title} value={shown} />;
  const entered = item.value ? DateUtl.dateFromStr(item.value) : likelyBirthday();
  const solar = lunar ? lunarCalendar.toSolar(lunar) : entered;
  return (
    <DatePicker
      containLunar
      startsLunar={Boolean(lunar)}
      value={solar}
      maxDate={shopNow()}
      onOk={(date, day) => {
        item.setBirthday(day ? day.join('-') : DateUtl.dateStr(date), Boolean(day));
      }}
    >
      <BirthdayCell title={title} value={shown} />
    </DatePicker>
  );
});

const BirthdayCell = (props: { title: string; value: string; onPress?: () => void }) => (
  <FormEditorCell {...props} placeholder={t('pleaseSelect')} />
);

/** The right side of a row with its labels. */
export function LabelTags({ labels }: { labels: string[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.labels}>
      {labels.map((label) => (
        <Text key={label} style={styles.label}>
          {label}
        </Text>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    remark: { marginTop: 10 },
    labels: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 6 },
    label: {
      ...text.caption,
      paddingHorizontal: 6,
      paddingVertical: 2,
      borderRadius: 3,
      color: colors.qk_secondaryInfoColor,
      backgroundColor: colors.qk_primaryFillColor,
    },
  });
}
