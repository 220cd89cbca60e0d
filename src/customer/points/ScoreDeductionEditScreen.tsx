import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { endEditing } from '../../components/form/endEditing';
import { FormFooter } from '../../components/form/FormFooter';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { FormScroll } from '../../components/form/FormScroll';
import { Touchable } from '../../components/form/Touchable';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { EditType, InputItem } from './InputItem';
import { ScoreGroup, ScoreRatio } from './ScoreControls';
import { CellType } from './ScoreRuleTypes';
import { type Mode, type RuleRecord, ScoreSDeductionEditStore } from './ScoreSDeductionEditStore';
import type { ScoreStore } from './ScoreStore';
import { UpperLimitRuleCell } from './UpperLimitRuleCell';

/** Edits how many points pay how much of a sale. */
export const ScoreDeductionEditScreen = observer(function ScoreDeductionEditScreen(
  props: ScreenProps<{ store: ScoreStore }>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ScoreSDeductionEditStore(route.params.store));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.changed });
  const change = useCallback(
    (key: string, fields: Partial<RuleRecord>) => store.change(key, fields),
    [store],
  );

  async function save() {
    endEditing();
    try {
      await withLoading(() => store.commit());
      Toast.success(t('saveSuccess'));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  const { mode, editable, dataSource } = store;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('scoreDeduction')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll contentContainerStyle={styles.content}>
          <SeparatorLine height={10} transparent />
          <FormRadioCell
            title={t('scoreDeductionMode')}
            selectedItem={mode}
            disable={!editable}
            options={[
              { key: '0' as Mode, title: t('scoreByBaseRule') },
              { key: '1' as Mode, title: t('scoreBySteps') },
            ]}
            onValueChanged={(next) => {
              if (next !== mode) store.switchMode();
            }}
          />
          {dataSource.map(({ idx, ...rule }) =>
            rule.type === CellType.Base ? (
              <ScoreGroup key={rule.key}>
                {mode === '1' ? (
                  <View style={styles.head}>
                    <Text style={styles.caption}>{t('scoreStep', { num: idx + 1 })}</Text>
                    {dataSource.length > 1 ? (
                      <Touchable
                        hitSlop={10}
                        accessibilityRole="button"
                        onPress={() => store.removeRule(rule.key)}
                      >
                        <Text style={styles.remove}>{t('delete')}</Text>
                      </Touchable>
                    ) : null}
                  </View>
                ) : null}
                <ScoreRatio
                  leftTitle={t('everyTimeCustUse')}
                  rightTitle={t('scoreRulesDeductibleAmount')}
                  left={
                    <InputItem
                      title={t('everyTimeCustUse')}
                      type={EditType.score}
                      value={rule.score}
                      editable={editable}
                      onChange={(score) => change(rule.key, { score })}
                    />
                  }
                  right={
                    <InputItem
                      title={t('scoreRulesDeductibleAmount')}
                      type={EditType.price}
                      value={rule.money}
                      editable={editable}
                      onChange={(money) => change(rule.key, { money })}
                    />
                  }
                />
              </ScoreGroup>
            ) : (
              <UpperLimitRuleCell
                key={rule.key}
                rule={rule}
                editable={editable}
                onChange={change}
              />
            ),
          )}
          {mode === '1' && dataSource.length < 9 ? (
            <DebouncedTouchable
              style={styles.add}
              accessibilityRole="button"
              onPress={() => store.addStepRule()}
            >
              <Text style={styles.addText}>{t('scoreAddStep')}</Text>
            </DebouncedTouchable>
          ) : null}
        </FormScroll>
        <FormFooter text={t('save')} disabled={!editable} onClick={save} />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { paddingBottom: 20 },
    head: { flexDirection: 'row', justifyContent: 'space-between' },
    caption: text.note,
    remove: { ...text.note, color: colors.qk_redColor },
    add: { height: 48, alignItems: 'center', justifyContent: 'center' },
    addText: text.link,
  });
}
