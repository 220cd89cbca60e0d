import { NavigationContext } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { useContext, useEffect } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { IconFont } from '../../components/icons/IconFont';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { openNewbieTask } from './openNewbieTask';

/** How far a new shop has come with its first jobs, and the next two of them. */
export const NewbieTaskCard = observer(function NewbieTaskCard() {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const manager = NewbieTaskManager.shared();
  const page = useContext(NavigationContext);
  useEffect(
    () =>
      page?.addListener('focus', () => {
        // He may have gone on at another device.
        if (!manager.isCardHidden) manager.loadTasks().catch(() => undefined);
      }),
    [page, manager],
  );
  if (manager.isCardExpected) return <View style={styles.expected} />;
  if (manager.isCardHidden) return null;
  const { allApplicableCompleted, completedApplicableCount: done, canCloseCard } = manager;
  const total = manager.totalApplicableCount;

  async function close() {
    const question = { message: t('closeNewbieCard'), showCancelBtn: true };
    if (await asyncConfirmAlert(question)) await manager.hideHomepageCard();
  }

  return (
    <View style={styles.card}>
      <LinearGradient {...theme.colors.chromeColor} style={StyleSheet.absoluteFill} />
      <View style={styles.row}>
        <View style={styles.icon}>
          <IconFont
            name={allApplicableCompleted ? 'ic_success' : 'ic_tips'}
            size={22}
            color="#ffffff"
          />
        </View>
        <View style={styles.words}>
          <Text role="heading" style={styles.title}>
            {t(allApplicableCompleted ? 'newbieAllDone' : 'newbieCardTitle')}
          </Text>
          <Text style={styles.note}>{t('newbieProgress', { done, total })}</Text>
        </View>
        {canCloseCard ? (
          <Touchable role="button" aria-label={t('close')} hitSlop={12} onPress={close}>
            <IconFont name="ic_close2" size={20} color="#ffffff" />
          </Touchable>
        ) : null}
      </View>
      <View style={styles.track}>
        <View style={[styles.filled, { width: `${total ? (done / total) * 100 : 0}%` }]} />
      </View>
      {/* On one line, whatever the tasks are called: what lies below doesn't move under the finger. */}
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={styles.line}
        contentContainerStyle={styles.chips}
      >
        {manager.recommendedTasks.map(({ code, title }) => (
          <DebouncedTouchable
            key={code}
            hitSlop={6}
            accessibilityRole="button"
            style={styles.chip}
            onPress={() => openNewbieTask(code)}
          >
            <Text numberOfLines={1} style={styles.chipText}>
              {title}
            </Text>
          </DebouncedTouchable>
        ))}
        <Touchable
          hitSlop={6}
          role="button"
          style={[styles.chip, styles.more]}
          onPress={() => navigationRef.navigate('NewbieTaskScreen')}
        >
          <Text style={styles.moreText}>{t('newbieAllTasks')}</Text>
        </Touchable>
      </ScrollView>
    </View>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: { padding: 16, gap: 12, borderRadius: 12, overflow: 'hidden' },
    expected: { height: 134, borderRadius: 12, backgroundColor: theme.colors.qk_primaryFillColor },
    row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    icon: {
      width: 40,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 20,
      backgroundColor: '#ffffff33',
    },
    words: { flex: 1, gap: 2 },
    title: { ...text.heading, color: '#ffffff' },
    note: { ...text.note, color: '#ffffff' },
    track: { height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: '#ffffff4d' },
    filled: { height: 6, borderRadius: 3, backgroundColor: '#ffffff' },
    // To the edge of the card, where what is cut invites to push it on.
    line: { marginHorizontal: -16, flexGrow: 0 },
    chips: { gap: 8, paddingHorizontal: 16 },
    chip: {
      height: 32,
      justifyContent: 'center',
      paddingHorizontal: 14,
      borderRadius: 16,
      backgroundColor: '#ffffff',
    },
    chipText: { ...text.body, color: '#1f2328' },
    more: { backgroundColor: '#ffffff26' },
    moreText: { ...text.body, color: '#ffffff' },
  });
}
