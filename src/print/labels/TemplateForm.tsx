import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { LabelledSwitch } from '../../components/form/LabelledSwitch';
import { TextWithArrowView } from '../../components/form/TextWithArrowView';
import { Tick } from '../../components/icons/Tick';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { PopupHost } from '../../components/popup/PopupHost';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import type { TagDataSource } from '../PrintSettingStore';
import { PageSizeDialog } from './PageSizeDialog';
import { MOST_CHARACTERS, type TagPrintSettingState } from './TagPrintSettingState';

interface StateProps {
  state: TagPrintSettingState;
}

interface HeadProps extends StateProps {
  children?: ReactNode;
}

const SIZES = [
  [40, 30],
  [50, 30],
  [60, 40],
];

/** Name and size of a label template; what else it is stands between them. */
export const TemplateHead = observer(function TemplateHead(props: HeadProps) {
  const { state, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { setting } = state.settings;
  const [width, high] = [Number(setting.get('width')), Number(setting.get('high'))];
  const isSize = (size: number[]) => size[0] === width && size[1] === high;
  const name = String(setting.get('name') ?? '');

  const editName = () =>
    PromptInputDialog.show({
      title: t('templateName'),
      defaultText: name,
      hint: t('templateNameHint', { num: longestName(MOST_CHARACTERS) }),
      findFault: (text) => state.nameFault(text),
      onConfirm: (text) => state.rename(text),
    });

  const editSize = () =>
    PopupHost.show(
      <PageSizeDialog
        typed={state.typedSize}
        onConfirm={(...size) => state.setPageSize(...size)}
      />,
    );

  return (
    <>
      <SeparatorLine height={10} transparent />
      <TextWithArrowView
        textName={t('templateName')}
        textValue={name}
        itemStyle={styles.row}
        onArrowClick={editName}
      />
      {children}
      <Text style={styles.section}>{t('labelSize')}</Text>
      {SIZES.map((size) => (
        <RadioItem
          key={size.join()}
          title={`${size.join(' × ')} mm`}
          selected={isSize(size)}
          onPress={() => state.setPageSize(size[0], size[1])}
        />
      ))}
      <RadioItem
        title={t('customSize')}
        subtitle={SIZES.some(isSize) ? '' : `${width} × ${high} mm`}
        selected={!SIZES.some(isSize)}
        onPress={editSize}
      />
    </>
  );
});

interface RadioProps {
  title: string;
  subtitle?: string;
  selected: boolean;
  onPress: () => void;
}

function RadioItem({ title, subtitle, selected, onPress }: RadioProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.radio}
      role="radio"
      aria-checked={selected}
      aria-label={title}
      onPress={onPress}
    >
      <Text style={styles.value}>{title}</Text>
      <Text style={styles.subtitle}>{subtitle}</Text>
      <Tick isOn={selected} />
    </TouchableOpacity>
  );
}

/** What its labels say. */
export const TemplateFields = observer(function TemplateFields({ state }: StateProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      <Text style={styles.section}>{t('labelFields')}</Text>
      {[...state.settings.tagPrintDataSource.values()].map((field) => (
        <FieldRow key={field.name} state={state} field={field} />
      ))}
    </>
  );
});

interface FieldProps extends StateProps {
  field: TagDataSource;
}

const FieldRow = observer(function FieldRow({ state, field }: FieldProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, showName, prefix, print } = field;
  const editPrefix = () =>
    PromptInputDialog.show({
      title: t('labelPrefix', { name: showName }),
      defaultText: prefix,
      maxLength: longestName(10),
      onConfirm: (text) => state.changeField(name, { prefix: text }),
    });
  return (
    <View style={styles.radio}>
      <LabelledSwitch
        style={styles.words}
        value={print === 1}
        accessibilityLabel={showName}
        onValueChange={(flag) => state.changeField(name, { print: flag ? 1 : 0 })}
      >
        <Text style={styles.value}>{showName}</Text>
        {print === 1 ? (
          <TouchableOpacity style={styles.prefix} accessibilityRole="button" onPress={editPrefix}>
            <Text style={styles.prefixText}>{prefix || t('noPrefix')}</Text>
          </TouchableOpacity>
        ) : (
          <View style={styles.prefix} />
        )}
      </LabelledSwitch>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const sides = {
    paddingLeft: 16,
    paddingRight: 16,
  };
  return StyleSheet.create({
    row: sides,
    section: { ...text.note, ...sides, paddingVertical: 8 },
    words: { flex: 1, minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 10 },
    radio: {
      ...sides,
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    value: text.value,
    subtitle: { ...text.note, flex: 1 },
    prefix: { flex: 1, minHeight: 44, justifyContent: 'center', alignItems: 'flex-end' },
    prefixText: text.link,
  });
}
