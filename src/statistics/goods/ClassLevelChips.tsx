import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ClassLevelChoice } from './ClassLevelChoice';

/** Chooses the level of the classes, and whether they include what lies below. */
export const ClassLevelChips = observer(function ClassLevelChips({
  choice,
}: {
  choice: ClassLevelChoice;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { classLevels, classLevel, includeSubLevel } = choice;
  return (
    <View style={styles.levels}>
      <View style={styles.levelTabs}>
        <TabsView
          items={classLevels.map(({ title, level }) => ({ key: level, item: { title } }))}
          activeItemIndex={classLevels.findIndex(({ level }) => level === classLevel)}
          onTabItemClick={(index) => choice.setClassLevel(classLevels[index].level)}
        />
      </View>
      <Touchable
        role="checkbox"
        aria-checked={includeSubLevel}
        style={styles.sub}
        hitSlop={8}
        onPress={() => choice.switchIncludeSubLevel()}
      >
        <Tick isOn={includeSubLevel} />
        <Text style={styles.note}>{t('includeSubClass')}</Text>
      </Touchable>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    levels: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    levelTabs: { flex: 1 },
    sub: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingHorizontal: 12 },
    note: texts(theme).note,
  });
}
