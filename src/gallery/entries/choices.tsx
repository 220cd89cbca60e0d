/*
 * Shows pickers and small list parts in titled sections of one scrolling page. Some get only a
 * default value, while others get a value held in this component's state and report a new one
 * through a callback that sets it. The scroll view's ref serves the last section, whose button
 * scrolls the page back to its top.
 */
import { useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { BackToTop } from '../../components/list/BackToTop';
import { Banner } from '../../components/list/Banner';
import { LabelBaseText } from '../../components/list/LabelBaseText';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { Checkbox } from '../../components/picker/Checkbox';
import { DateItem } from '../../components/picker/DateItem';
import { DatePicker } from '../../components/picker/DatePicker';
import { DatetimePicker } from '../../components/picker/DatetimePicker';
import type { Precision } from '../../components/picker/DatetimePickerView';
import { Radio } from '../../components/picker/Radio';
import { RadioList } from '../../components/picker/RadioList';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { GradientColors, useTheme } from '../../components/theme/ThemeKit';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { Section } from '../Section';

/**
 * Label and value are the same text, so the default and disabled lists below can name the sizes
 * directly.
 */
const sizes = ['S', 'M', 'L', 'XL'].map((size) => ({ label: size, value: size }));
/**
 * Each precision gets a picker of its own and is also the key under which its date is kept.
 */
const precisions: Precision[] = ['day', 'hour', 'minute', 'second'];
/**
 * The data of the banner. A slide is painted flat, with only the second color of its gradient.
 */
const banners = [GradientColors.red1, GradientColors.blue, GradientColors.green];

export default function Choices() {
  const { colors } = useTheme();
  // Null until the scroll view is mounted, hence the optional call in the button's handler.
  const scrollView = useRef<ScrollView>(null);
  // Starts with the same string as the key of the first choice in the RadioList.
  const [way, setWay] = useState('cash');
  // Holds one date for each precision. It is partial because none is chosen at first, and a
  // missing one reaches its picker as undefined. onOk copies the object before setting its own
  // entry, so choosing a day leaves the date under minute as it was.
  const [dates, setDates] = useState<Partial<Record<Precision, Date>>>({});
  // Undefined until a day is chosen. The picker's upper limit, shopNow(), is worked out again at
  // each render.
  const [birthday, setBirthday] = useState<Date>();
  // Made during the render because it needs the theme's color, unlike the styles at the end, which
  // are made once for all themes.
  const text = { fontSize: ScreenScale.fontSize(15), color: colors.qk_primaryInfoColor };
  // XL is both ticked and disabled in the Checkbox, which shows a fixed choice that is on; in the
  // Radio it is disabled and off. The DateItems have empty handlers, as only their look matters
  // here.
  return (
    <ScrollView ref={scrollView} contentContainerStyle={styles.page}>
      <Section title="Checkbox">
        <Checkbox options={sizes} defaultValue={['M', 'XL']} disabledValue={['XL']} />
      </Section>
      <Section title="Radio">
        <Radio options={sizes} defaultValue="M" disabledValue={['XL']} />
        <SeparatorLine height={10} transparent />
        <SeparatorLine />
        <SeparatorLine height={10} transparent />
        <RadioList value={way} onValueChanged={(_index, value) => setWay(value)}>
          <Text key="cash" style={text}>
            现金
          </Text>
          <Text key="card" style={text}>
            银行卡
          </Text>
        </RadioList>
      </Section>
      <Section title="Date and time">
        {precisions.map((precision) => (
          <DatetimePicker
            key={precision}
            precision={precision}
            value={dates[precision]}
            onOk={(date) => setDates({ ...dates, [precision]: date })}
          >
            <Pressable role="button" style={styles.row}>
              <Text style={text}>{precision}</Text>
              <Text style={text}>
                {DateUtl.ruleDateStr(dates[precision], 'YYYY-MM-DD HH:mm:ss')}
              </Text>
            </Pressable>
          </DatetimePicker>
        ))}
        <DatePicker containLunar value={birthday} maxDate={shopNow()} onOk={setBirthday}>
          <Pressable role="button" style={styles.row}>
            <Text style={text}>生日</Text>
            <Text style={text}>{DateUtl.dateText(birthday)}</Text>
          </Pressable>
        </DatePicker>
        <View style={[styles.row, { backgroundColor: colors.qk_primaryBackgroundColor }]}>
          <DateItem onPress={() => {}} enableClear onClear={() => {}}>
            {DateUtl.currentDate()}
          </DateItem>
          <DateItem onPress={() => {}} startDisabled>
            {DateUtl.currentDate()}
          </DateItem>
        </View>
      </Section>
      <Section title="Banner">
        <Banner
          data={banners}
          style={styles.banner}
          renderItem={(gradient) => (
            <View style={[styles.banner, { backgroundColor: gradient.colors[1] }]} />
          )}
        />
      </Section>
      <Section title="Label and back to top" style={styles.row}>
        <LabelBaseText title="手机号：" value="13800138000" titleStyle={text} valueStyle={text} />
        <BackToTop onPress={() => scrollView.current?.scrollTo({ y: 0 })} />
      </Section>
    </ScrollView>
  );
}

/**
 * The row style serves the picker buttons, the pair of DateItems and the last section; its
 * minHeight lets a row grow with larger text. The banner style goes to both the Banner and its
 * slides, so their heights agree.
 */
const styles = StyleSheet.create({
  page: { paddingBottom: 32 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 44,
  },
  banner: { height: 100, borderRadius: 8, overflow: 'hidden' },
});
