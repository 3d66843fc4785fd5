import { Button } from '../../kit/controls/button.tsx';
import { ChatIcon, LocationIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import type { CompanionPerson } from '../../service/companion/companion-person.ts';
import { serviceOptions } from '../../service/companion/game-profiles.ts';
import { useCompanionGameCatalog } from '../../service/companion/service-games.ts';
import { GenderSign } from '../../service/people/gender-sign.tsx';
import { DEFAULT_USER_AVATAR } from '../../service/pictures/cdn-url.ts';
import { ServiceGameIcon } from '../parts/service-game-icon.tsx';
import { CardVoiceIntro } from './card-voice-intro.tsx';
import { hasAccount, presenceLabel, yuanText } from './person-marks.tsx';

export interface CompanionCardProps {
  person: CompanionPerson;
  /** The viewer is this companion. */
  isOwner?: boolean;
  /** False while the list is hidden: nothing plays. */
  active?: boolean;
  onDetail: () => void;
  onOrder: () => void;
  onChat: () => void;
  onManage?: () => void;
}

const GAMES_SHOWN = 4;

function sellingLine({ description, rank, serviceType }: CompanionPerson): string {
  const [service = '陪玩服务'] = serviceOptions(serviceType);
  return description?.trim() || `${rank ? `${rank}段位，` : ''}${service}，陪你轻松开黑`;
}

export function CompanionCard({
  person,
  isOwner,
  active = true,
  onDetail,
  onOrder,
  onChat,
  onManage,
}: CompanionCardProps) {
  const { name, games, accepting } = person;
  const catalogue = useCompanionGameCatalog(games);
  const further = person.extra + Math.max(0, games.length - GAMES_SHOWN);
  const city = person.city.trim() || '位置未设置';
  const canChat = !isOwner && hasAccount(person);
  const dot = accepting ? 'bg-success' : person.presenceState === 'away' ? 'bg-warning' : 'bg-muted';
  return (
    <article aria-label={`${name}的陪玩服务`} className="min-w-0 overflow-hidden rounded-m bg-raised">
      <div className="relative">
        <button
          type="button"
          aria-label={`查看${name}主页`}
          onClick={onDetail}
          className="group block w-full overflow-hidden bg-hover -outline-offset-2"
        >
          <Picture
            src={person.avatar}
            fallback={DEFAULT_USER_AVATAR}
            alt={`${name}头像`}
            decoding="async"
            className={`aspect-5/4 w-full object-cover opacity-0 transition duration-200 group-hover:scale-104 data-[loaded=true]:opacity-100 ${accepting ? '' : 'brightness-70 saturate-50'}`}
          />
          <span className="absolute top-2.5 left-2.5 flex h-5.5 items-center gap-1.5 rounded-full bg-black/65 px-2 text-hint text-white">
            <span className={`size-1.5 rounded-full ${dot}`} />
            {presenceLabel(person)}
          </span>
        </button>
        <CardVoiceIntro
          src={active ? person.voiceIntroUrl : undefined}
          initialDuration={person.voiceIntroDuration}
          className="absolute right-2.5 bottom-2.5"
        />
      </div>
      <div className="grid grid-cols-1 gap-1.5 p-3">
        <div className="flex items-center justify-between gap-2">
          <button
            type="button"
            onClick={onDetail}
            className="flex min-h-6 min-w-0 items-center gap-1 hover:text-accent"
          >
            <b className="truncate text-lead font-semibold">{name}</b>
            <GenderSign gender={person.gender} />
          </button>
          <span
            role="img"
            aria-label={`位置：${city}`}
            title={city}
            className="flex max-w-2/5 shrink-0 items-center gap-0.5 text-hint text-muted"
          >
            <LocationIcon className="size-3.5" />
            <span className="truncate">{city}</span>
          </span>
        </div>
        <div className="flex items-center gap-1.5">
          <Tag>服务保障</Tag>
          <p title={sellingLine(person)} className="truncate text-hint text-muted">
            {sellingLine(person)}
          </p>
        </div>
        <div className="flex h-7 items-center gap-1">
          {games.slice(0, GAMES_SHOWN).map((game) => (
            <ServiceGameIcon key={game} game={game} catalogue={catalogue} />
          ))}
          {further > 0 && <Tag tone="quiet">+{further}</Tag>}
          <p className="ml-auto text-hint whitespace-nowrap text-muted">
            <b className="text-title font-semibold text-text">¥{yuanText(person.price)}</b>/小时
          </p>
        </div>
        <div className="flex gap-2">
          <Button
            onClick={isOwner ? (onManage ?? onOrder) : onOrder}
            className={`h-8 grow ${accepting ? 'bg-accent-soft text-accent hover:bg-accent hover:text-on-accent' : ''}`}
          >
            {isOwner ? '管理服务' : '一键下单'}
          </Button>
          <Button
            aria-label="私聊"
            title={isOwner ? '不能给自己发送私聊' : canChat ? '私聊' : '账号资料暂未同步'}
            disabled={!canChat}
            onClick={onChat}
            className="size-8 px-0 text-muted"
          >
            <ChatIcon />
          </Button>
        </div>
      </div>
    </article>
  );
}
