import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { bracketed } from '../../core/texts/punctuation';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChoiceRows } from '../ChoiceRows';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { BarcodeMode } from './BarcodeMode';
import { BarcodeRuleStore } from './BarcodeRuleStore';
import { barcodeBy, CANDIDATES, type RuleItem } from './barcodeRule';
import { modeName } from './barcodeTracking';

const EXAMPLE = {
  styleCode: 'A1001',
  color: '12',
  size: '36',
  marketDate: '20260315',
  nextNumber: () => 1,
};

function itemText(item: RuleItem) {
  if (item.kind === 'LITERAL') return item.value;
  const name = CANDIDATES.find((candidate) => candidate.item.kind === item.kind)?.name;
  const text = name ? t(name) : item.kind;
  if (item.kind !== 'DATE') return text;
  return text + bracketed(t(item.yearDigits === 4 ? 'wholeDate' : 'shortDate'));
}

type Props = ScreenProps<{ source?: string } | undefined>;

/** Another business has rules of its own, so its page begins anew. */
export const BarcodeGenerationSettingScreen = observer(function BarcodeGenerationSettingScreen(
  props: Props,
) {
  return <BarcodePage key={stores.commonStore.unitId} {...props} />;
});

const BarcodePage = observer(function BarcodePage({ navigation, route }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new BarcodeRuleStore(route.params?.source));
  const { draft, saved, isEditable } = store;
  useEffect(() => store.track('进入', '曝光'), [store]);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => store.dirty,
    ask: () => mayDiscard({ pendingAction: 'exit' }),
  });

  async function mayDiscard(step: object) {
    store.track('未保存确认', '展示', step);
    const isAgreed = await asyncConfirmAlert({
      title: t('unsavedRule'),
      message: t('discardRule'),
      showCancelBtn: true,
      cancelBtnTxt: t('keepEditing'),
      confirmBtnTxt: t('discardChanges'),
    });
    store.track('未保存确认', isAgreed ? '放弃修改' : '继续编辑', step);
    if (isAgreed) store.discard();
    return isAgreed;
  }

  async function selectMode(mode: string) {
    const step = { pendingAction: 'switch_mode', modeTarget: modeName(mode) };
    if (store.dirty && mode !== store.mode && !(await mayDiscard(step))) return;
    await saveSetting(() => store.selectMode(mode));
  }

  /** Text and date say more than their kind. */
  function edit(item: RuleItem, index?: number) {
    if (item.kind === 'LITERAL') {
      PromptInputDialog.show({
        title: t('fixedText'),
        hint: t('fixedTextRule'),
        defaultText: item.value,
        onConfirm: (value) => store.put({ kind: 'LITERAL', value }, index),
      });
    } else if (item.kind === 'DATE') {
      const options = [t('wholeDate'), t('shortDate')];
      ActionSheet.showActionSheetWithOptions(
        { title: t('marketDateInCode'), options },
        (chosen) => {
          if (chosen >= 0) store.put({ ...item, yearDigits: chosen ? 2 : 4 }, index);
        },
      );
    } else if (index === undefined) {
      store.put(item);
    }
  }

  /** All but a text can stand there once. */
  function add() {
    const closed = CANDIDATES.flatMap(({ item: { kind } }, index) =>
      kind !== 'LITERAL' && draft.some((item) => item.kind === kind) ? index : [],
    );
    const options = CANDIDATES.map(
      ({ name }, index) => t(name) + (closed.includes(index) ? bracketed(t('codePartAdded')) : ''),
    );
    ActionSheet.showActionSheetWithOptions({ title: t('addCodePart'), options, closed }, (chosen) =>
      edit(CANDIDATES[chosen].item),
    );
  }

  return (
    <SettingPage title={t('barcodeGeneration')} source={store} onBack={leave}>
      {() => (
        <>
          <FormSwitchCell
            title={t('automaticBarcodes')}
            value={store.isAutomatic}
            onValueChange={(isOn) => saveSetting(() => store.switchAutomatic(isOn))}
          />
          <ChoiceRows
            title={t('barcodeMode')}
            value={store.mode}
            options={[
              {
                key: BarcodeMode.sequence,
                title: t('codeBySequence'),
                note: t('codeBySequenceNote'),
              },
              { key: BarcodeMode.rule, title: t('codeByRule'), note: t('codeByRuleNote') },
            ]}
            onChange={selectMode}
          />
          {store.mode === BarcodeMode.rule && !isEditable ? (
            <View style={styles.card}>
              {saved.length ? (
                <Text style={styles.text}>{saved.map(itemText).join(' + ')}</Text>
              ) : null}
              <Text style={styles.note}>{t('ruleNotKnownHere')}</Text>
            </View>
          ) : null}
          {store.mode === BarcodeMode.rule && isEditable ? (
            <View style={styles.card}>
              {draft.map((item, index) => (
                <View
                  // biome-ignore lint/suspicious/noArrayIndexKey: the same text may stand twice
                  key={index}
                  style={[styles.item, index === store.errorIndex && styles.wrong]}
                >
                  <DebouncedTouchable
                    role="button"
                    style={styles.name}
                    onPress={() => edit(item, index)}
                  >
                    <Text style={styles.text}>{itemText(item)}</Text>
                  </DebouncedTouchable>
                  {index > 0 ? (
                    <Touchable role="button" hitSlop={8} onPress={() => store.moveUp(index)}>
                      <Text style={styles.link}>{t('moveForward')}</Text>
                    </Touchable>
                  ) : null}
                  <Touchable role="button" hitSlop={8} onPress={() => store.remove(index)}>
                    <Text style={styles.link}>{t('delete')}</Text>
                  </Touchable>
                </View>
              ))}
              <Touchable role="button" style={styles.add} onPress={add}>
                <Text style={styles.link}>{`+ ${t('addCodePart')}`}</Text>
              </Touchable>
              {draft.length ? (
                <Text style={styles.note}>{`${t('forExample')} ${barcodeBy(draft, EXAMPLE)}`}</Text>
              ) : null}
              <ConfirmButton
                disabled={!store.dirty}
                text={t('save')}
                onClick={() => saveSetting(store.saveRule)}
              />
            </View>
          ) : null}
        </>
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      margin: 16,
      padding: 16,
      gap: 10,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    item: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingHorizontal: 12,
      borderWidth: StyleSheet.hairlineWidth,
      borderRadius: 4,
      borderColor: colors.qk_primaryBorderColor,
    },
    wrong: { borderColor: colors.qk_redColor },
    name: { flex: 1, minHeight: 44, justifyContent: 'center' },
    text: text.value,
    link: text.link,
    add: { minHeight: 44, justifyContent: 'center' },
    note: text.note,
  });
}
