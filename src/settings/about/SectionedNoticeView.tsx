import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

export interface NoticeSection {
  title: string;
  subContent: { subTitle: string; subDetail: string }[];
}

/** A document of titled sections. Empty texts take no space. */
export function SectionedNoticeView({ content }: { content: NoticeSection[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return content.map(({ title, subContent }) => (
    <View key={title + subContent[0]?.subTitle} style={styles.section}>
      {title ? <Text style={styles.title}>{title}</Text> : null}
      {subContent.map(({ subTitle, subDetail }) => (
        <View key={subTitle + subDetail}>
          {subTitle ? <Text style={styles.subTitle}>{subTitle}</Text> : null}
          {subDetail ? <Text style={styles.subDetail}>{subDetail}</Text> : null}
        </View>
      ))}
    </View>
  ));
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    section: { marginBottom: 20 },
    title: { ...text.name, color: colors.qk_primaryColor },
    subTitle: { ...text.note, marginTop: 16, color: colors.qk_primaryInfoColor },
    subDetail: { ...text.note, marginTop: 2, color: colors.qk_secondaryInfoColor },
  });
}
