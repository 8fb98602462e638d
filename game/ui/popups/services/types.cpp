#include "game/ui/popups/services/ad_show.h"

void RegisterServicePanels(Types& types) {
    types.Add<ShowRow>().Fields<&ShowRow::figure>();
    types.Add<AdShow>()
        .Fields<&AdShow::number, &AdShow::figure, &AdShow::length, &AdShow::left, &AdShow::share, &AdShow::hasPrize>()
        .Methods<&AdShow::Close>();
}
