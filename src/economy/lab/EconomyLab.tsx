import { useEffect, useRef, useState } from 'react';
import { DrawingToolPanel } from '../../drawing/tools/DrawingToolPanel';
import { DrawingToolsBloc } from '../../drawing/tools/DrawingToolsBloc';
import { hasLevel } from '../../records/PlayerRecord';
import { AppLoadingService } from '../../registry/contracts/AppLoadingService';
import { Backend } from '../../registry/contracts/Backend';
import { InventoryService } from '../../registry/contracts/InventoryService';
import type { ProgressResult } from '../../registry/contracts/LevelProgressionService';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { service } from '../../registry/services';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { CoinCounter, type CoinCounterHandle } from '../../ui/coins/CoinCounter';
import { HeaderCoinBalance } from '../../ui/coins/HeaderCoinBalance';
import { LetterTileBurst } from '../../ui/decorations/ParticleBurst';
import { GlobeRingBurst, RingPulseEmitter, SquarePulseEmitter } from '../../ui/decorations/Pulses';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { HomeLevelBadge } from '../../ui/levels/HomeLevelBadge';
import { LevelUpCard, type LevelUpCardHandle } from '../../ui/levels/LevelUpCard';
import { SentTick, type SentTickHandle } from '../../ui/levels/SentTick';
import { XpPanel, type XpPanelHandle } from '../../ui/levels/XpPanel';
import { Choreography } from '../../ui/motion/Choreography';
import { useHolder } from '../../ui/navigation/pageHooks';
import { ColorPalette } from '../palette/ColorPalette';

const recommended = [0xffff6a1f, 0xffff4b55, 0xffc9d3ee, 0xff35368f];

/** Signs in a guest, unless somebody is signed in. */
async function signIn(): Promise<void> {
  const { accounts } = service(Backend);
  if (!accounts.currentUser.uid) await accounts.signInAnonymously();
  const { player } = await service(AppLoadingService).outcome();
  if (!hasLevel(player)) await service(LevelProgressionService).handleLevelUp(10);
}

/** Lab page for coins, levels and celebrations, without the rest of the game. */
export default function EconomyLab() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    signIn().then(() => setOpen(true), reportError);
  }, []);
  return isOpen ? <Economy /> : null;
}

function Economy() {
  const inventory = service(InventoryService);
  const levels = service(LevelProgressionService);
  const [result, setResult] = useState<ProgressResult>();
  const source = useRef<HTMLDivElement>(null);
  const counter = useRef<CoinCounterHandle>(null);
  const xp = useRef<XpPanelHandle>(null);
  const card = useRef<LevelUpCardHandle>(null);
  const tick = useRef<SentTickHandle>(null);
  const [scene] = useState(() => new Choreography());
  const tools = useHolder(() => new DrawingToolsBloc());

  useEffect(() => {
    if (!result) return;
    void scene.run(async () => {
      await scene.step(xp.current?.show());
      await scene.step(xp.current?.award(source, result.gained));
      await scene.step(card.current?.play(scene));
      await scene.step(xp.current?.hide());
      await scene.step(tick.current?.play());
    });
  }, [result, scene]);

  const bursts = { LetterTileBurst, RingPulseEmitter, SquarePulseEmitter, GlobeRingBurst };
  return (
    <ScreenBackground>
      <div style={{ display: 'flex', justifyContent: 'space-between', padding: 20 }}>
        <HomeLevelBadge />
        <HeaderCoinBalance />
      </div>
      <div ref={source} style={{ display: 'flex', flexWrap: 'wrap', gap: 10, padding: 10 }}>
        <DepthButton label="Earn 20" onTap={() => inventory.earnCoins(20, 'lab')} />
        <DepthButton label="Spend 30" onTap={() => inventory.spendCoins(30, 'lab')} />
        <DepthButton label="Fly 20" onTap={() => counter.current?.flyCoins(20, source)} />
        <DepthButton label="Draw hard" onTap={() => setResult(levels.addActionXp('drawHard'))} />
        <CoinCounter ref={counter} startingCoins={inventory.inventory.coins} />
      </div>
      {result && <XpPanel key={result.xp} ref={xp} level={result.level} xp={result.xp} />}
      <SentTick ref={tick} />
      <div style={{ display: 'grid', gridTemplateColumns: '1fr 1fr' }}>
        {Object.entries(bursts).map(([name, Burst]) => (
          <div key={name} style={{ position: 'relative', height: 200 }}>
            <Burst />
          </div>
        ))}
      </div>
      <div style={{ position: 'absolute', inset: 'auto 0 0' }}>
        <DrawingToolPanel
          tools={tools}
          totalHeight={126}
          suggestedColors={new Set(recommended)}
          onToolSelected={() => tools.add({ type: 'OpenColorPalettePanelEvent' })}
          onSizeSelected={() => {}}
          palette={
            <ColorPalette
              tools={tools}
              word="rocket"
              recommendedColors={recommended}
              onColorSelected={(index, color) => tools.add({ type: 'ColorPickedEvent', index, color })}
            />
          }
        />
      </div>
      {result?.reward && <LevelUpCard key={result.level} ref={card} result={result} />}
    </ScreenBackground>
  );
}
