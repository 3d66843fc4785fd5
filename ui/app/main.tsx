import '../kit/theme.css';
import { createRoot } from 'react-dom/client';

createRoot(document.getElementById('root') as HTMLElement).render(<main className="p-5 text-title">Zovo</main>);
