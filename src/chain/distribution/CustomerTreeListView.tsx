import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { TeamMember } from './DistributionSvc';

const INDENT = 20;

/** Somebody of a team, with those below him, who can be folded away. */
export function CustomerTreeListView({
  sourceData: { name, subData = [] },
  level = 0,
}: {
  sourceData: TeamMember;
  level?: number;
}) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isOpen, setIsOpen] = useState(true);
  return (
    <View>
      <Touchable
        role={subData.length ? 'button' : undefined}
        aria-expanded={subData.length ? isOpen : undefined}
        disabled={!subData.length}
        style={[styles.row, { paddingLeft: 16 + level * INDENT }]}
        onPress={() => setIsOpen(!isOpen)}
      >
        <IconFont name="daiban-liansuo" size={18} color={colors.qk_primaryColor} />
        <Text style={styles.name} numberOfLines={1}>
          {name}
        </Text>
        {subData.length ? (
          <>
            <Text style={styles.count}>{t('distributorCount', { count: subData.length })}</Text>
            <IconFont
              name={isOpen ? 'ic_arrow_10_up2' : 'ic_arrow_10_down2'}
              size={12}
              color={colors.qk_tertiaryInfoColor}
            />
          </>
        ) : null}
      </Touchable>
      <SeparatorLine />
      {isOpen
        ? subData.map((member) => (
            <CustomerTreeListView key={member.id} sourceData={member} level={level + 1} />
          ))
        : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingRight: 16,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    name: { ...text.name, flex: 1 },
    count: text.note,
  });
}
