import { Button, type ButtonProps } from '../../kit/controls/button.tsx';
import { ArrowLeftIcon } from '../../kit/display/icons.ts';
import { useRouter } from '../../kit/router.ts';

export function BackToMarketplace(button: Pick<ButtonProps, 'title' | 'className'>) {
  const router = useRouter();
  return (
    <Button {...button} look="ghost" onClick={() => void router.push('/discover?tab=companion-service')}>
      <ArrowLeftIcon />
      返回陪玩服务
    </Button>
  );
}
