import { useId, useState } from 'react';
import { createRoot } from 'react-dom/client';
import '../../src/ui/global.css';
import { DepthButton } from '../../src/ui/buttons/DepthButton';
import { SoundButton } from '../../src/ui/buttons/SoundButton';
import { Switch } from '../../src/ui/buttons/Switch';
import { LongText } from '../../src/ui/frame/LongText';
import { TabList, tabPanel } from '../../src/ui/frame/TabList';
import { startConfetti } from '../../src/ui/motion/confetti';
import { followBackSwipes } from '../../src/ui/navigation/followBackSwipes';
import { appNavigator } from '../../src/ui/navigation/Navigator';
import { AppPopup } from '../../src/ui/overlays/AppPopup';
import { OverlayHost } from '../../src/ui/overlays/OverlayHost';
import { showAppDialog } from '../../src/ui/overlays/showAppDialog';
import { showPopup } from '../../src/ui/overlays/showPopup';
import { showToast } from '../../src/ui/overlays/toasts';

/** Events for the test to read. */
const log: string[] = [];
Object.assign(window, { log, startConfetti });
/** Simulates an iPhone. */
followBackSwipes(() => true);
appNavigator.onBack(() => log.push('back') > 0);

const fail = () => {
  log.push('failed');
  throw new Error('on purpose');
};

const towns = ['Inkford', 'Penton', 'Brushby'].map((name) => ({ key: name, title: name }));

function Towns() {
  const id = useId();
  const [town, visit] = useState('Inkford');
  return (
    <>
      <TabList id={id} tabs={towns} selected={town} onSelect={visit} />
      <p {...tabPanel(id, town)}>Welcome</p>
    </>
  );
}

/** Cards that are still growing. Each is a little too narrow for its name. */
const Cards = () => (
  <ul style={{ position: 'absolute', scale: 0 }}>
    {[11, 12, 13, 14, 15, 16, 17, 18, 19].map((size) => (
      <li key={size} style={{ font: `${size}px monospace`, width: '7.8ch' }}>
        <LongText>Player 1</LongText>
      </li>
    ))}
  </ul>
);

function KitPage() {
  const [isOn, turn] = useState(false);
  return (
    <>
      <SoundButton instant onTap={() => log.push('undo')}>
        Undo
      </SoundButton>
      <DepthButton label="Count" onTap={() => log.push('count')} />
      <DepthButton label="Disabled" disabled onTap={() => log.push('disabled')} />
      <DepthButton label="Fail" onTap={fail} />
      <DepthButton
        label="Ask"
        onTap={() =>
          showPopup((popup) => (
            <AppPopup
              title="Leave?"
              buttonLabel="Stay"
              secondaryLabel="Leave"
              closeOnSecondary={false}
              onSecondary={() => log.push('leave')}
              onButton={() => log.push(popup.open ? 'still open' : 'stay')}
            />
          ))
        }
      />
      <DepthButton
        label="Block"
        onTap={() =>
          showPopup(
            <AppPopup
              title={`Block ${'M'.repeat(100)}?`}
              buttonLabel="Yes"
              onButton={() => log.push('blocked')}
            />,
          )
        }
      />
      <DepthButton
        label="Choose"
        onTap={async () => {
          const answer = await showAppDialog<string>((sheet) => (
            <DepthButton label="Red" onTap={() => sheet.close('red')} />
          ));
          log.push(`chose ${answer}`);
        }}
      />
      <DepthButton label="Tell" onTap={() => ['one', 'two'].forEach((text) => void showToast(text))} />
      <Towns />
      <Cards />
      <Switch id="sound" isOn={isOn} onChange={turn} />
      <p style={{ height: 100 }}>Free room</p>
      <canvas aria-label="Board" style={{ height: 300 }} />
    </>
  );
}

createRoot(document.body.appendChild(document.createElement('div'))).render(
  <OverlayHost>
    <KitPage />
  </OverlayHost>,
);
