/*
 * Shows the assistant's chat and task components with fixed sample content. The address parameter
 * part picks one of two full pages; without it the sections appear in one scrolling page. A timer
 * lets a long answer grow as if it were being streamed. Callbacks given to the components end in a
 * toast, except onToggle, which changes the scheduled tasks held in local state.
 */
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { CardView } from '../../ai/assistant/CardView';
import { TaskResultCard } from '../../ai/assistant/tasks/TaskCard';
import { TaskCentreView } from '../../ai/assistant/tasks/TaskCentreView';
import { TaskDetailView } from '../../ai/assistant/tasks/TaskDetailView';
import type { ScheduledTask, Task } from '../../ai/assistant/tasks/taskTypes';
import { ChatList } from '../../ai/chat/ChatList';
import { MarkdownView } from '../../ai/chat/MarkdownView';
import { TypingIndicator } from '../../ai/chat/TypingIndicator';
import { Toast } from '../../components/popup/Toast';
import { Section } from '../Section';

/**
 * Covers many Markdown forms in one text: nested lists, a table with right-aligned columns and an
 * empty cell, a quote, a code block and a rule. The line breaks at the end matter for the
 * repetition below, as the next copy's heading has to begin on a new line.
 */
const PART = `## 本周小结

卖得最好的是**连衣裙**，比上周*略多*；款号 \`A_1001\` 见[日报](https://example.com/day)。

1. 补货
   - 白色 M
   - 黑色 L
2. 调价

> 周末客流多一倍，请提前排班。

| 货品 | 件数 | 销售额 | 库存 | 备注 |
|---|--:|--:|--:|---|
| 双排扣羊毛混纺大衣 | 12 | ¥15,588.00 | 3 | 建议本周内补货，供应商三天发货 |
| 衬衫 | 8 | ¥1,592.00 | 20 | |

\`\`\`
销售额 = 件数 × 实际单价
\`\`\`

---

`;

/** About 5,000 letters. */
const LONG = PART.repeat(14);
/**
 * Letters added in each step. At 16 ms a step that is at most 750 letters a second, so the whole
 * text takes about seven seconds or more.
 */
const PIECE = 12;

/** An answer as it comes. */
function GrowingAnswer() {
  const [length, setLength] = useState(0);
  const isGrowing = length < LONG.length;
  // Each new length starts one timer for the next step, and the chain ends once the text is whole.
  // The last step may go up to 11 letters past the end, which slice tolerates.
  useEffect(() => {
    if (!isGrowing) return;
    const timer = setTimeout(() => setLength(length + PIECE), 16);
    // Drops the waiting timer when the entry is left, so that it no longer sets state.
    return () => clearTimeout(timer);
  }, [length, isGrowing]);
  // The testID changes from growing to whole at the end, which gives a test something to wait for.
  return (
    <View style={{ height: 320 }} testID={isGrowing ? 'growing' : 'whole'}>
      <ChatList>
        <MarkdownView text={LONG.slice(0, length)} isGrowing={isGrowing} onLink={Toast.show} />
      </ChatList>
    </View>
  );
}

const done: Task = {
  title: '8月经营月报',
  status: 'done',
  estimate: '',
  startedAt: '09-01 09:00',
  finishedAt: '09-01 09:06',
};
const running: Task = { ...done, title: '库存分析', status: 'running', estimate: '预计09:20完成' };
const daily: ScheduledTask = {
  title: '经营日报推送',
  description: '每天18:00生成日报并推送',
  isEnabled: true,
};

/** `?part=centre` and `?part=detail` show the pages that lie over the talk. */
export default function Assistant() {
  const part = new URLSearchParams(globalThis.location?.search).get('part');
  // The titles must differ, because onToggle finds the task to switch by its title.
  const [scheduled, setScheduled] = useState([
    daily,
    { ...daily, title: '昨日销售复盘', isEnabled: false },
  ]);
  // Returns a handler instead of showing the toast, so it can be called during rendering.
  const say = (text: string) => () => Toast.show(text);
  if (part === 'detail') {
    return (
      <TaskDetailView title={daily.title} onChooseTemplate={Toast.show} onClose={say('关闭')} />
    );
  }
  if (part === 'centre') {
    return (
      <TaskCentreView
        background={[running, done]}
        scheduled={scheduled}
        onOpen={Toast.show}
        onCancel={say('取消')}
        onToggle={({ title }) =>
          setScheduled((tasks) =>
            tasks.map((task) =>
              task.title === title ? { ...task, isEnabled: !task.isEnabled } : task,
            ),
          )
        }
        onClose={say('关闭')}
      />
    );
  }
  return (
    <ScrollView>
      <Section title="回答逐字出现">
        <GrowingAnswer />
      </Section>
      <Section title="Markdown">
        <MarkdownView text={PART} onLink={Toast.show} />
      </Section>
      <Section title="数据卡片" style={{ gap: 12 }}>
        <CardView
          card={{
            title: '本周销售',
            rows: [
              { label: '销售额', value: '¥8,372.00' },
              { label: '', value: '比上周多' },
            ],
          }}
        />
        <TypingIndicator />
      </Section>
      <Section title="任务" style={{ gap: 12 }}>
        {[running, done].map((task) => (
          <TaskResultCard
            key={task.title}
            task={task}
            onCancel={say('取消')}
            onShare={say('分享')}
            onCopy={say('复制')}
          />
        ))}
      </Section>
    </ScrollView>
  );
}
